import {useEffect, useEffectEvent, useState} from 'react';
import {useIntl} from 'react-intl';

import {releaseProbed} from '@/actions/remote/ping';
import {AppVersion} from '@/components/app_version';
import {DeepLink} from '@/constants/deep_links';
import {Launch} from '@/constants/launch';
import {LocalConfig} from '@/constants/local_config';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {isUrlLocked, useServerManagedConfig} from '@/managers/managed_app/server_lock';
import {useBackNavigation} from '@/managers/navigation/back';
import {navigateBack, navigateToScreen} from '@/managers/navigation/navigate';
import type {PropsOf, SignInProps} from '@/managers/navigation/screen_props';
import {PushNotifications} from '@/managers/notifications/push_notifications';
import {canReceiveNotifications} from '@/managers/notifications/push_proxy';
import {alertServerDenied} from '@/managers/session/server_alerts';
import {dropSecondPress} from '@/platform/focus';
import {keyboard} from '@/platform/keyboard';
import {useOwnRoute} from '@/platform/router';
import {pageOrigin} from '@/platform/runtime';
import {sessionValue} from '@/platform/session_value';
import {dimmedColor} from '@/theme/colors';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {loginOptions} from '@/utils/login_options';

import {SignInScreen} from '../sign_in_screen';
import {connectToServer, type ReachedServer} from './connect';
import {secretOf, type ServerDraft, useServerDraft} from './draft';
import {ServerForm} from './form';
import {ServerHeader} from './header';
import {getPrefill} from './prefill';

type ServerProps = PropsOf<typeof Screens.SERVER> & {theme: Theme};

/** Keeps the typed name when the page is reloaded, for as long as the form is open. */
const typedName = sessionValue<string>('name of a new server');

const PUSH_REGISTRATION_DELAY_MS = 500;
const PUSH_WARNING_DELAY_MS = 1000;

/** The first screen of every sign-in: where is the server, and what shall it be called? */
export function Server(props: ServerProps) {
  const {theme, isModal, launchType} = props;
  const intl = useIntl();
  const managed = useServerManagedConfig();
  // In a browser, the page itself has come from a server.
  const origin = (!isModal && pageOrigin) || '';
  const form = useServerDraft({url: origin, displayName: typedName.get() ?? (origin && new URL(origin).hostname)});
  const attempts = useNewestRun();
  const [connecting, setConnecting] = useState(false);
  const additionalServer = launchType === Launch.AddServer || launchType === Launch.AddServerFromDeepLink;
  // The same address may work at the next try, when the server or the network is back. So the button stays enabled.
  const mustBeMended = form.refusal !== undefined && form.refusal.field !== 'url';
  const buttonDisabled = !form.draft.url || !form.draft.displayName || mustBeMended;

  async function connect(draft: ServerDraft) {
    const isWanted = attempts.begin();
    form.refuse(undefined);
    setConnecting(true);
    const outcome = await connectToServer(draft, {
      intl,
      isWanted,
      timeout: parseInt(managed.timeout ?? '', 10) || undefined,
    });
    if (!isWanted()) {
      return;
    }
    setConnecting(false);
    if (outcome && 'serverUrl' in outcome) {
      form.change('url', outcome.serverUrl);
      displayLogin(outcome, draft, props);
      const warn = () => canReceiveNotifications(outcome.serverUrl, outcome.pushAnswer, intl);
      setTimeout(() => startDetached(warn(), 'The check of notifications'), PUSH_WARNING_DELAY_MS);
    } else {
      form.refuse(outcome);
    }
  }

  function handleConnect() {
    if (buttonDisabled) {
      return;
    }
    if (connecting) {
      attempts.cancel();
      setConnecting(false);
    } else {
      // The second half of a double press would cancel the attempt.
      dropSecondPress();
      startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
      startDetached(connect(form.draft), 'Connecting to a server');
    }
  }

  const fillIn = useEffectEvent(() => {
    const {url, displayName, connectsAtOnce, isLinkDenied} = getPrefill(props, managed);
    if (isLinkDenied) {
      alertServerDenied(intl);
    }
    form.change('url', url || form.draft.url);
    form.change('displayName', displayName || form.draft.displayName);
    if (url && displayName && connectsAtOnce) {
      startDetached(connect({...form.draft, url, displayName}), 'Connecting to a server');
    }
  });
  // oxlint-disable-next-line react/set-state-in-effect -- the management may change its mind while the form is open
  useEffect(() => fillIn(), [managed.allowOtherServers, managed.serverUrl, managed.serverName, props.serverUrl]);

  const {displayName} = form.draft;
  useEffect(() => {
    typedName.set(displayName);
    return () => typedName.set(undefined);
  }, [displayName]);

  usePushRegistration();
  useBackToPrevious(Boolean(isModal) || LocalConfig.ShowOnboarding);
  useBackNavigation(() => releaseProbed(form.draft.url));

  return (
    <SignInScreen animated={!isModal} testID='server.screen'>
      <ServerHeader additionalServer={additionalServer} />
      <ServerForm
        form={form}
        autoFocus={additionalServer}
        disableServerUrl={isUrlLocked(managed)}
        {...{buttonDisabled, connecting, handleConnect}}
      />
      <AppVersion textStyle={{textAlign: 'center', color: dimmedColor(theme)}} />
    </SignInScreen>
  );
}

/** When a server offers only one single sign-on, that opens at once, because there is nothing to choose. */
function displayLogin({serverUrl, config}: ReachedServer, draft: ServerDraft, props: ServerProps) {
  const {extra, launchType, launchError, isModal, theme} = props;
  const {enabledSSOs, numberSSOs, hasLoginForm} = loginOptions(config);
  const ssoType = !hasLoginForm && numberSSOs === 1 ? enabledSSOs[0] : undefined;
  const isLinkUsedUp = extra && 'url' in extra && extra.type === DeepLink.Server;
  const signIn: SignInProps = {
    ...(isLinkUsedUp ? {launchType: Launch.Normal} : {extra, launchType}),
    launchError,
    isModal,
    theme,
    serverUrl,
    serverDisplayName: draft.displayName,
    serverPreauthSecret: secretOf(draft),
    config,
  };
  if (ssoType) {
    navigateToScreen(Screens.SSO, {...signIn, ssoType});
  } else {
    navigateToScreen(Screens.LOGIN, signIn);
  }
}

function usePushRegistration() {
  useDidMount(() => {
    const register = () => startDetached(PushNotifications.registerIfNeeded(), 'Registering for notifications');
    const timer = setTimeout(register, PUSH_REGISTRATION_DELAY_MS);
    return () => clearTimeout(timer);
  });
}

function useBackToPrevious(mayHavePrevious: boolean) {
  const route = useOwnRoute();
  useBackKey(() => {
    const leadsBack = mayHavePrevious && route.canGoBack();
    if (leadsBack) {
      startDetached(navigateBack(), 'Going back');
    }
    return leadsBack;
  });
}
