import {type ComponentType, useMemo} from 'react';

import type {ScreenName} from '@/constants/screens';
import {navigateBack} from '@/managers/navigation/navigate';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf, ScreenWithoutProps} from '@/managers/navigation/screen_props';
import {useTheme} from '@/theme/provider';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {useNavigationHeader} from './hooks';
import {getModalHeaderOptions} from './options';
import {type RouteTitle, useRouteTitle} from './route_title';
import {NavigationHeaderTitle} from './title';

type Modal<Props> = RouteTitle<Props> & {screen: ComponentType<Props>; closeTestID: string};

/** The route of a modal's first screen: a header with a button that closes it, and its props from the parameters. */
export function modalRoute<Name extends ScreenName = ScreenWithoutProps>({
  screen: Screen,
  closeTestID,
  ...heading
}: Modal<PropsOf<Name>>): ComponentType {
  return function ModalRoute() {
    const props = usePropsFromParams<Name>();
    const {title, subtitle} = useRouteTitle(heading, props);
    const theme = useTheme();
    const close = usePreventDoubleTap(navigateBack);
    const headerOptions = useMemo(
      () => ({
        ...getModalHeaderOptions(theme, close, closeTestID),
        headerTitle: subtitle ? () => <NavigationHeaderTitle title={title} subtitle={subtitle} /> : title,
      }),
      [theme, close, title, subtitle],
    );
    useNavigationHeader({showWhenPushed: true, headerOptions});
    return <Screen {...props} />;
  };
}
