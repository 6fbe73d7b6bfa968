import {useEffect, useRef} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Button} from '@/components/button';
import {Markdown} from '@/components/markdown';
import {openServers, YOUR_SERVERS} from '@/components/servers/sheet';
import {Loading} from '@/components/states/loading';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeConfigValue} from '@/database/queries/config';
import {observeShowToS} from '@/database/queries/terms_of_service';
import {useServer} from '@/database/server_context';
import {useAndroidHardwareBackHandler, useLeaveWhen} from '@/managers/navigation/back';
import {NavigationStore} from '@/managers/navigation/store';
import {dropSecondPress, holdFocus} from '@/platform/focus';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {emptyFunction} from '@/utils/functions';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {useTerms} from './use_terms';

const messages = defineMessages({
  title: {id: 'terms_of_service.title', defaultMessage: 'Terms of Service'},
  accept: {id: 'terms_of_service.acceptButton', defaultMessage: 'Accept'},
  decline: {id: 'terms_of_service.decline', defaultMessage: 'Decline'},
  failedTitle: {id: 'terms_of_service.error.title', defaultMessage: 'Failed to get the ToS.'},
  failed: {
    id: 'terms_of_service.error.description',
    defaultMessage: 'It was not possible to get the Terms of Service from the Server.',
  },
  retry: {id: 'terms_of_service.error.retry', defaultMessage: 'Retry'},
  logout: {id: 'terms_of_service.error.logout', defaultMessage: 'Logout'},
});

/** Lies over the home until the user has accepted the server's terms. */
export function TermsOfService() {
  const {database} = useServer();
  const siteName = useObserved(() => observeConfigValue(database, 'SiteName'), [database]) ?? 'Tavrinelle';
  const showToS = useObserved(() => observeShowToS(database), [database]);
  const dialog = useTerms(siteName);

  // The back key does nothing here: it would not answer the terms.
  useAndroidHardwareBackHandler(Screens.TERMS_OF_SERVICE, emptyFunction);
  useDidMount(() => {
    NavigationStore.setToSOpen(true);
    return () => NavigationStore.setToSOpen(false);
  });
  useLeaveWhen(Screens.TERMS_OF_SERVICE, showToS === false);

  return <TermsOfServiceView {...dialog} />;
}

function TermsOfServiceView({terms, retry, accept, close}: ReturnType<typeof useTerms>) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const title = intl.formatMessage(messages.title);
  const card = useRef<View>(null);
  useDidMount(() => holdFocus(card.current));
  // When the card shows something else, its buttons move: the second half of a double press would reach another button.
  useEffect(dropSecondPress, [terms]);

  const choices = (goOn: MessageDescriptor, onGoOn: () => void, leave: MessageDescriptor) => (
    <View style={styles.choices}>
      <Button size='lg' text={intl.formatMessage(goOn)} onPress={onGoOn} />
      <Button size='lg' emphasis='link' text={intl.formatMessage(leave)} onPress={close} />
    </View>
  );

  return (
    <SafeAreaView style={styles.backdrop}>
      <View ref={card} role='dialog' aria-modal aria-label={title} style={styles.card}>
        <Text role='heading' style={styles.title}>
          {title}
        </Text>
        {terms === 'loading' && <Loading color={theme.centerChannelColor} containerStyle={styles.loading} />}
        {terms === 'failed' && (
          <>
            <Text style={styles.failedTitle}>{intl.formatMessage(messages.failedTitle)}</Text>
            <Text style={styles.failed}>{intl.formatMessage(messages.failed)}</Text>
            {choices(messages.retry, retry, messages.logout)}
          </>
        )}
        {typeof terms === 'object' && (
          <>
            <ScrollView>
              <Markdown
                value={terms.text}
                baseTextStyle={styles.terms}
                location={Screens.TERMS_OF_SERVICE}
                disableAtMentions
                disableChannelLink
                disableGallery
                disableHashtags
              />
            </ScrollView>
            {choices(messages.accept, accept, messages.decline)}
          </>
        )}
        {/* One server's terms must not keep the user from the others, nor must the wait for them. */}
        <Button size='lg' emphasis='link' text={intl.formatMessage(YOUR_SERVERS)} onPress={openServers} />
      </View>
    </SafeAreaView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const color = theme.centerChannelColor;
  const borderColor = changeOpacity(color, 0.16);
  return {
    backdrop: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: 10,
      backgroundColor: 'rgba(0,0,0,0.5)',
    },
    card: {
      flexShrink: 1,
      width: '100%',
      maxWidth: 660,
      gap: 12,
      padding: 24,
      borderRadius: 12,
      borderWidth: 1,
      borderColor,
      backgroundColor: theme.centerChannelBg,
    },
    title: {...typography('Heading', 600), color, paddingBottom: 12, borderBottomWidth: 1, borderColor},
    loading: {paddingVertical: 24},
    failedTitle: {...typography('Heading', 400), color},
    failed: {...typography('Body', 200), color},
    terms: {...typography('Body', 100), color},
    choices: {gap: 10, marginTop: 12},
  };
});
