/*
 * Builds one popup that lists the given members by name, a line for each, leaving out ids for
 * which no member is found.
 */
#include "ui/flows/costume_story_notice.h"

#include "data/chara_util.h"

Handle<MessageWindow> CreateCostumeStoryNotice(const std::vector<int>& charaIds) {
    std::string text = "以下のメンバーの新しい戦衣ストーリーが追加されました\n";
    for (const int charaId : charaIds)
        if (const auto member = CharaUtil::GetUserChara(charaId)) text += Format("・{0}\n", member->name);
    const auto notice = MessageWindow::CreateWindow();
    notice->SetData("戦衣ストーリー追加", text);
    return notice;
}
