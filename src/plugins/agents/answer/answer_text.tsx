import {useMemo} from 'react';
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

type Props = {post: PostModel; text: string; location: ScreenName; isGrowing: boolean};

/** What an agent writes or has written, of any length. */
export function AnswerText({post, text, location, isGrowing}: Props) {
  const styles = getStyles(useTheme());
  const sections = useMemo(() => splitIntoSections(text), [text]);
  return (
    <View style={layout.text} testID='agents.answer_text'>
      {text !== '' &&
        sections.map((section, index) => (
          <Markdown
            // A section grows at its end, and keeps its place.
            // oxlint-disable-next-line react/no-array-index-key
            key={index}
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

const layout = StyleSheet.create({text: {width: '100%'}});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // A fixed line height would cut off headings in the text.
  text: {...typography('Body', 200), lineHeight: undefined, color: theme.centerChannelColor},
}));
