import {useEffect, useMemo, useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {Markdown} from '@/components/markdown';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {propsOf} from '@/utils/post';

import {StreamingIndicator} from './motion';
import {splitIntoSections} from './sections';

/** As many as can be drawn within a frame. */
const SECTIONS_AT_ONCE = 4;

type Props = {post: PostModel; text: string; location: ScreenName; isGrowing: boolean};

/** What an agent writes or has written, of any length. */
export function AnswerText({post, text, location, isGrowing}: Props) {
  const styles = getStyles(useTheme());
  const sections = useMemo(() => splitIntoSections(text), [text]);
  const hidden = useHiddenSections(sections.length);
  return (
    <View style={layout.text} testID='agents.answer_text'>
      {text !== '' &&
        sections.slice(hidden).map((section, index) => (
          <Markdown
            // A section grows at its end, and keeps its place.
            key={hidden + index}
            value={section}
            location={location}
            baseTextStyle={styles.text}
            isUnsafeLinksPost={Boolean(propsOf(post).unsafe_links)}
          />
        ))}
      {isGrowing && <StreamingIndicator />}
    </View>
  );
}

/**
 * How many of the first sections are still to be drawn. An answer that was long before it came on screen is drawn from
 * its end, where a list of messages stands still.
 */
function useHiddenSections(count: number): number {
  const [hidden, setHidden] = useState(Math.max(0, count - SECTIONS_AT_ONCE));
  useEffect(() => {
    const timer = hidden > 0 ? setTimeout(() => setHidden(Math.max(0, hidden - SECTIONS_AT_ONCE))) : undefined;
    return () => clearTimeout(timer);
  }, [hidden]);
  return Math.min(hidden, Math.max(0, count - 1));
}

const layout = StyleSheet.create({text: {width: '100%'}});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // A fixed line height would cut off headings in the text.
  text: {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor},
}));
