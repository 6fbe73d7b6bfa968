import {useEffect} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {hideSplash} from '@/platform/runtime';
import {dimmedColor} from '@/theme/colors';
import {useThemeByAppearanceWithDefault} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const TEXTS = {
  failed: defineMessages({
    title: {id: 'screen_failed.title', defaultMessage: "Couldn't show this screen"},
    text: {
      id: 'screen_failed.text',
      defaultMessage: 'Something went wrong in the app. If it happens again, please report the problem.',
    },
    button: {id: 'loading_error.retry', defaultMessage: 'Retry'},
  }),
  openElsewhere: defineMessages({
    title: {id: 'cannot_start.open_elsewhere.title', defaultMessage: 'Tavrinelle is open in another tab'},
    text: {
      id: 'cannot_start.open_elsewhere.description',
      defaultMessage: 'It works in one tab at a time. If you use it here, the other tab makes way.',
    },
    button: {id: 'cannot_start.open_elsewhere.button', defaultMessage: 'Use it here'},
  }),
  insecure: defineMessages({
    title: {id: 'cannot_start.insecure.title', defaultMessage: 'Tavrinelle needs a secure address'},
    text: {
      id: 'cannot_start.insecure.description',
      defaultMessage: 'Open this page through https or on localhost, so that your browser lets it keep your messages.',
    },
  }),
  noStorage: defineMessages({
    title: {id: 'cannot_start.no_storage.title', defaultMessage: 'Tavrinelle cannot open its storage'},
    text: {
      id: 'cannot_start.no_storage.description',
      defaultMessage:
        'Use a window that is not private, allow this page to store data, make sure that there is free space, and try again.',
    },
    button: {id: 'cannot_start.no_storage.button', defaultMessage: 'Try again'},
  }),
  newerData: defineMessages({
    title: {id: 'cannot_start.newer_data.title', defaultMessage: 'This is an older version of Tavrinelle'},
    text: {
      id: 'cannot_start.newer_data.description',
      defaultMessage:
        'A newer one has been used here. Your messages and drafts are safe, but only the newer one can open them. Reload to get it. If this page comes back, ask your administrator for the newer version.',
    },
    button: {id: 'cannot_start.newer_data.button', defaultMessage: 'Reload'},
  }),
};

export type Obstacle = keyof typeof TEXTS;

/** Shown in place of the app, while its databases are closed or after a failure outside of its screens. */
export function CannotStart({obstacle, onResolve}: {obstacle: Obstacle; onResolve: () => void}) {
  const {formatMessage} = useIntl();
  const theme = useThemeByAppearanceWithDefault();
  const styles = getStyles(theme);
  const texts = TEXTS[obstacle];
  useEffect(hideSplash, []);
  return (
    <View style={styles.page}>
      <Text role='heading' style={styles.title}>
        {formatMessage(texts.title)}
      </Text>
      <Text style={styles.text}>{formatMessage(texts.text)}</Text>
      {'button' in texts && <Button theme={theme} size='lg' text={formatMessage(texts.button)} onPress={onResolve} />}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  page: {flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, backgroundColor: theme.centerChannelBg},
  title: {...typography('Heading', 400), maxWidth: 420, textAlign: 'center', color: theme.centerChannelColor},
  text: {
    ...typography('Body', 200),
    maxWidth: 420,
    marginTop: 12,
    marginBottom: 24,
    textAlign: 'center',
    color: dimmedColor(theme),
  },
}));
