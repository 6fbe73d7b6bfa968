import {useState} from 'react';
import {defineMessages, FormattedMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {setFileAsBlocked} from '@/actions/local/file';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeAllowPdfLinkNavigation, observeEnableSecureFilePreview} from '@/database/queries/features';
import {observeLossOfPost} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {useBackNavigation, useLeaveWhen} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {showAlert} from '@/platform/alerts';
import {type PdfFault, SecurePdfView} from '@/platform/pdf';
import {useOwnRoute} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {deleteFile, isCachedFile, isDownloadedFile} from '@/utils/file/cache';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {logError} from '@/utils/log';
import {openLink} from '@/utils/url/open_link';

import {type Attempts, PasswordPrompt} from './password_prompt';

const messages = defineMessages({
  damaged: {id: 'mobile.pdf_viewer.damaged', defaultMessage: 'It is damaged, or not a PDF.'},
  empty: {id: 'mobile.pdf_viewer.empty', defaultMessage: 'The file is empty.'},
  missing: {
    id: 'mobile.pdf_viewer.missing',
    defaultMessage: 'It is no longer on this device. Go back and open it again.',
  },
  unreadable: {
    id: 'mobile.pdf_viewer.unreadable',
    defaultMessage: 'The PDF reader did not start. Please check your connection and try again.',
  },
  linkTitle: {id: 'mobile.pdf_viewer.link_disabled_title', defaultMessage: 'Link Disabled'},
  linkDetail: {
    id: 'mobile.pdf_viewer.link_disabled_detail',
    defaultMessage: "Opening links inside this PDF is not allowed by your organization's security settings.",
  },
});

/** Shows a PDF that may not leave the app, or for which the device has no reader. Closes when its message is deleted. */
export function PdfViewer({fileId = '', postId = '', filePath}: PropsOf<typeof Screens.PDF_VIEWER>) {
  const intl = useIntl();
  const route = useOwnRoute();
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const rules = useObservedAll(
    () => ({isSecure: observeEnableSecureFilePreview(database), allowsLinks: observeAllowPdfLinkNavigation(database)}),
    [database],
  );
  const isGone = useObserved(() => observeLossOfPost(database, postId), [database, postId]);
  useLeaveWhen(Screens.PDF_VIEWER, isGone === true);
  const onDismiss = useCallbackScreen(Screens.PDF_VIEWER);
  useBackNavigation(() => onDismiss?.());
  // What may not leave the app is not kept on the device either. The next opening downloads it again.
  useDidMount(() => () => {
    if (isDownloadedFile(serverUrl, filePath)) {
      deleteFile(filePath);
    }
  });

  const [isHeaderShown, setIsHeaderShown] = useState(true);
  const [isLoaded, setIsLoaded] = useState(false);
  const [password, setPassword] = useState<string>();
  const [attempts, setAttempts] = useState<Attempts>();
  // The path can come from an address that somebody else wrote.
  const [fault, setFault] = useState<PdfFault | undefined>(() => (isCachedFile(filePath) ? undefined : 'missing'));

  function toggleHeader() {
    setIsHeaderShown(!isHeaderShown);
    route.setOptions({headerShown: !isHeaderShown});
  }

  if (fault) {
    return <LoadError fault={fault} />;
  }
  if (!rules) {
    return <View style={styles.screen} />;
  }
  return (
    <View style={styles.screen} testID='pdf_viewer.screen'>
      <SecurePdfView
        source={filePath}
        password={password}
        allowLinks={!rules.isSecure || rules.allowsLinks}
        style={styles.document}
        onLoad={() => {
          setIsLoaded(true);
          setAttempts(undefined);
        }}
        onLoadError={({fault: found, message}) => {
          logError('Error loading PDF', message);
          setFault(found);
        }}
        onPasswordRequired={({maxAttempts, remainingAttempts}) =>
          setAttempts({max: maxAttempts, remaining: remainingAttempts})
        }
        onPasswordFailed={({remainingAttempts}) => {
          setPassword(undefined);
          setAttempts((before) => before && {...before, remaining: remainingAttempts});
        }}
        onPasswordFailureLimitReached={({maxAttempts}) => {
          setAttempts({max: maxAttempts, remaining: 0});
          startDetached(setFileAsBlocked(serverUrl, fileId), 'Blocking a file');
        }}
        onLinkPressed={({url}) => startDetached(openLink(url, serverUrl, intl), 'Opening a link of a PDF')}
        onLinkPressedDisabled={() =>
          showAlert(intl.formatMessage(messages.linkTitle), intl.formatMessage(messages.linkDetail))
        }
        onTap={toggleHeader}
      />
      {!isLoaded && !attempts && <Loading containerStyle={styles.loading} />}
      {attempts && <PasswordPrompt attempts={attempts} onPassword={setPassword} />}
    </View>
  );
}

function LoadError({fault}: {fault: PdfFault}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View role='alert' style={[styles.screen, styles.error]} testID='pdf_viewer.error'>
      <VimbraIcon name='file-pdf-outline-large' size={52} color={theme.errorTextColor} />
      <Text style={styles.title}>
        <FormattedMessage id='mobile.pdf_viewer.load_failed' defaultMessage='Unable to open the PDF file.' />
      </Text>
      <Text style={styles.text}>
        <FormattedMessage {...messages[fault]} />
      </Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, backgroundColor: theme.centerChannelBg},
  // A dialog is as high as what it holds, and the pages have no height of their own.
  document: {
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 860,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  loading: {position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center'},
  error: {alignItems: 'center', justifyContent: 'center', gap: 8, padding: 32},
  title: {...typography('Heading', 300), textAlign: 'center', color: theme.centerChannelColor},
  text: {...typography('Body', 200), textAlign: 'center', color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
