import type {ComponentType} from 'react';

import type {ScreenName} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf, ScreenWithoutProps} from '@/managers/navigation/screen_props';

import {useModalHeader} from './modal_header';
import {type RouteTitle, useRouteTitle} from './route_title';

type Modal<Props> = RouteTitle<Props> & {screen: ComponentType<Props>; closeTestID: string};

/** Makes the route of a modal's first screen: with a close button, and props from the route's parameters. */
export function modalRoute<Name extends ScreenName = ScreenWithoutProps>({
  screen: Screen,
  closeTestID,
  ...heading
}: Modal<PropsOf<Name>>): ComponentType {
  return function ModalRoute() {
    const props = usePropsFromParams<Name>();
    useModalHeader({...useRouteTitle(heading, props), closeTestID});
    return <Screen {...props} />;
  };
}
