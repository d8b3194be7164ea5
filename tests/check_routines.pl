#!/usr/bin/perl
# Finds four forms of routine that g++ 12 compiles wrongly and without a warning. Usage: check_routines.pl FOLDER...
use strict;
use warnings;

my $faults = 0;
open my $found, '-|', 'find', @ARGV, qw(-name *.cpp -o -name *.h) or die "find: $!";
chomp(my @files = <$found>);
for my $file (@files) {
    open my $source, '<', $file or die "$file: $!";
    my $text = do { local $/; <$source> };
    # Texts and comments may hold anything. Their lines still count, and that there is a text.
    $text =~ s{(R"(\w*)\(.*?\)\2"|"(?:[^"\\\n]|\\.)*"|'\\?.'|//[^\n]*)}
              {my $it = $1; ($it =~ /^R?"/ ? '""' : '') . $it =~ s/[^\n]//gr}gse;
    my $report = sub {
        my ($offset, $advice) = @_;
        printf "%s:%d: %s\n", $file, 1 + (substr($text, 0, $offset) =~ tr/\n//), $advice;
        ++$faults;
    };

    # The routine's frame is laid out wrongly, and starting it crashes.
    while ($text =~ /\b(?:Routine|Task<.*>) [\w:]+(\((?:[^()]++|(?1))*\))[\s\w]*(\{(?:[^{}]++|(?2))*\})/g) {
        my ($body, $offset) = ($2, $-[0]);
        my $awaitsInCondition = 0;
        while ($body =~ /\b(?:if|while|switch) (\((?:[^()]++|(?1))*\))/g) {
            $awaitsInCondition ||= index($1, 'co_await') >= 0;
        }
        $body =~ s/\[[&=\w, ]*\](?:\([^()]*\))? (\{(?:[^{}]++|(?1))*\})//g;
        $report->($offset, 'a routine that awaits in a condition needs a variable: name the result')
            if $awaitsInCondition && $body !~ /(?:^\s*|for \(|if \()(?:const|auto|bool|int|float) /m;
    }

    # What the lambda holds is destroyed twice.
    while ($text =~ /co_await [^;]*?[(,{]\s*\[(?!(?:&\w*|this|, )*\])[^\]]*\]\s*[({]/g) {
        $report->($-[0], 'a lambda inside co_await must capture by reference, or be named first');
    }

    # So is what a braced temporary holds. The body of a lambda is another function's.
    while ($text =~ /co_await ((?:[^;,(){}]++|(\{(?:[^{}]++|(?2))*\})|(\((?:[^()]++|(?3))*\)))*)/g) {
        my ($awaited, $offset) = ($1, $-[0]);
        $awaited =~ s/\[[&=\w, ]*\]\s*(\((?:[^()]++|(?1))*\))?[^(){}]*(\{(?:[^{}]++|(?2))*\})//g;
        $report->($offset, 'a braced temporary inside co_await must be named first') if $awaited =~ /\{/;
        # And what a condition makes: by a call, or of a text where the other branch has none.
        $report->($offset, 'what a condition chooses inside co_await must be named first')
            if $awaited =~ /\?(?!\s*""\s*:\s*(?:""|[^,?]*\?))[^,)]*?(?:""|[\w>]\()/;
    }
}
exit($faults > 0);
