import {useEffect, useMemo, useState} from 'react';
import {StyleSheet, useWindowDimensions, View} from 'react-native';

import {Markdown} from '@/components/markdown';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {propsOf} from '@/utils/post';

import {StreamingIndicator} from './motion';
import {splitIntoSections} from './sections';

/** An answer with more sections is first drawn with only the last one, so that the list of messages appears quickly. */
const SECTIONS_AT_ONCE = 4;
/** An estimate, a little below the height of most sections. */
const SECTION_HEIGHT = 100;

type Props = {post: PostModel; text: string; location: ScreenName; isGrowing: boolean};

/** The text of an answer, which may be long and still grow. */
export function AnswerText({post, text, location, isGrowing}: Props) {
  const styles = getStyles(useTheme());
  const sections = useMemo(() => splitIntoSections(text), [text]);
  const hidden = useHiddenSections(sections.length);
  const {height} = useWindowDimensions();
  // Keeps room for the hidden sections. Otherwise the messages above the answer would show for a moment.
  const minHeight = hidden > 0 ? Math.min(height, sections.length * SECTION_HEIGHT) : undefined;
  return (
    <View style={[layout.text, {minHeight}]} testID='agents.answer_text'>
      {text !== '' &&
        sections.slice(hidden).map((section, index) => (
          <Markdown
            // Sections grow only at the end, so the position of each stays the same.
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
 * How many of the first sections are still to be drawn. An answer that is already long when it appears is drawn upwards
 * from its end, one section a frame, because the list of messages keeps still at its lower end.
 */
function useHiddenSections(count: number): number {
  const [hidden, setHidden] = useState(count > SECTIONS_AT_ONCE ? count - 1 : 0);
  useEffect(() => {
    const timer = hidden > 0 ? setTimeout(() => setHidden(hidden - 1)) : undefined;
    return () => clearTimeout(timer);
  }, [hidden]);
  return Math.min(hidden, Math.max(0, count - 1));
}

const layout = StyleSheet.create({text: {width: '100%', justifyContent: 'flex-end'}});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // A fixed line height would cut off headings in the text.
  text: {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor},
}));
