import {type ComponentType, useMemo} from 'react';

import {useNavigationHeader} from '@/components/navigation_header/hooks';
import {getLoginFlowHeaderOptions, getLoginModalHeaderOptions} from '@/components/navigation_header/options';
import {type ScreenName, Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {useServerManagedConfig} from '@/managers/managed_app/server_lock';
import {navigateBack, navigateToScreen} from '@/managers/navigation/navigate';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf, SignInProps} from '@/managers/navigation/screen_props';
import {usePageTitle} from '@/platform/router';
import {CustomThemeProvider, useThemeByAppearanceWithDefault} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {SignInBackdrop} from './sign_in_screen';

type RouteProps = Partial<SignInProps>;

const NEEDS_NO_SERVER = new Set<ScreenName>([Screens.ONBOARDING, Screens.SERVER]);

/** The route of a sign-in screen: its theme, its clear header, and the props that it was opened with. */
export function signInRoute<Name extends ScreenName>(
  name: Name,
  Screen: ComponentType<PropsOf<Name> & {theme: Theme}>,
): ComponentType {
  return function SignInRoute() {
    const props: PropsOf<Name> & RouteProps = usePropsFromParams<Name>();
    const theme = useThemeByAppearanceWithDefault(props.theme);
    useSignInHeader(name, theme, props);
    usePageTitle('');
    return (
      <CustomThemeProvider theme={theme}>
        {props.serverUrl || NEEDS_NO_SERVER.has(name) ? (
          <Screen {...props} theme={theme} />
        ) : (
          <StartAnew isModal={props.isModal} />
        )}
      </CustomThemeProvider>
    );
  };
}

function useSignInHeader(name: ScreenName, theme: Theme, {isModal, isStackRoot}: RouteProps) {
  const {allowOtherServers} = useServerManagedConfig();
  const leadsBack = name !== Screens.LOGIN || allowOtherServers !== 'false';
  const headerOptions = useMemo(() => {
    const close = () => startDetached(navigateBack(), 'Closing the sign-in');
    return isStackRoot
      ? getLoginModalHeaderOptions(theme, close, `close.${name}.button`)
      : getLoginFlowHeaderOptions(theme);
  }, [name, theme, isStackRoot]);

  useNavigationHeader({
    showWhenPushed: leadsBack,
    gestureEnabled: leadsBack,
    headerOptions,
    animation: isStackRoot || (isModal && name === Screens.LOGIN) ? 'slide_from_bottom' : 'none',
  });
}

/** After a reload, the props from earlier screens are lost, so the sign-in begins anew. */
function StartAnew({isModal}: {isModal?: boolean}) {
  useDidMount(() => navigateToScreen(Screens.SERVER, {isModal}, {replace: true}));
  return <SignInBackdrop />;
}
