/*
 * Shows a text from an app as markdown in the form's text style, with mentions, channel links,
 * hashtags and the gallery turned off.
 */
import {View} from 'react-native';

import {Markdown} from '@/components/markdown';
import type {ScreenName} from '@/constants/screens';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** What an app says in its form, as markdown. */
export function FormText({value, location}: {value?: string; location: ScreenName}) {
  const styles = getStyles(useTheme());
  // Without a text there is no view at all. An empty one would still count as a child of the form
  // and add a second gap around it.
  return value ? (
    <View>
      <Markdown
        value={value}
        location={location}
        baseTextStyle={styles.text}
        disableAtMentions
        disableChannelLink
        disableGallery
        disableHashtags
      />
    </View>
  ) : null;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  text: {...typography('Body', 200), color: theme.centerChannelColor},
}));
