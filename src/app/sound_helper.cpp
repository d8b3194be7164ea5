/*
 * Turns a sound's enum value into a file name padded to three digits: Ok, 1, plays SE001.
 */
#include "app/sound_helper.h"

#include "kp/sound_manager.h"

namespace orsol {

void SoundHelper::PlaySe(SeID id) { Kp::SoundManager::Instance()->PlaySE(Format("SE{0:D3}", static_cast<int>(id))); }

void SoundHelper::PlayBgm(BgmID id) {
    Kp::SoundManager::Instance()->PlayBgm(Format("BGM{0:D3}", static_cast<int>(id)));
}

}  // namespace orsol
