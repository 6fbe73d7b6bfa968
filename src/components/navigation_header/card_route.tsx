import type {ComponentType} from 'react';

import type {ScreenName} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf, ScreenWithoutProps} from '@/managers/navigation/screen_props';
import {usePageTitle} from '@/platform/router';
import {useTheme} from '@/theme/provider';

import {useNavigationHeader} from './hooks';
import {getHeaderOptions} from './options';
import {type RouteTitle, useRouteTitle} from './route_title';
import {NavigationHeaderTitle} from './title';

type Card<Props> = RouteTitle<Props> & {screen: ComponentType<Props>};

/** Makes the route of a screen that opens as a card: with a back button, and props from the route's parameters. */
export function cardRoute<Name extends ScreenName = ScreenWithoutProps>({
  screen: Screen,
  ...heading
}: Card<PropsOf<Name>>): ComponentType {
  return function CardRoute() {
    const props = usePropsFromParams<Name>();
    const titles = useRouteTitle(heading, props);
    usePageTitle(titles.title);
    useNavigationHeader({
      showWhenPushed: true,
      headerOptions: {
        ...getHeaderOptions(useTheme()),
        headerTitle: () => <NavigationHeaderTitle {...titles} />,
      },
    });
    return <Screen {...props} />;
  };
}
