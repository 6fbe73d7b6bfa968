import type {ComponentType} from 'react';

import {usePropsFromParams} from '@/managers/navigation/params';
import {useTheme} from '@/theme/provider';

import {useNavigationHeader} from './hooks';
import {getHeaderOptions} from './options';
import {type RouteTitle, useRouteTitle} from './route_title';
import {NavigationHeaderTitle} from './title';

type Card<Props> = RouteTitle<Props> & {screen: ComponentType<Props>};

/** The route of a screen that is pushed as a card: a header with the way back, and its props from the parameters. */
export function cardRoute<Props extends object>({screen: Screen, ...heading}: Card<Props>): ComponentType {
  return function CardRoute() {
    const props = usePropsFromParams<Props>();
    const titles = useRouteTitle(heading, props);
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
