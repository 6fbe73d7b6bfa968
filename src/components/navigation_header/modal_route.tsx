import type {ComponentType} from 'react';

import type {ScreenName} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf, ScreenWithoutProps} from '@/managers/navigation/screen_props';

import {useModalHeader} from './modal_header';
import {type RouteTitle, useRouteTitle} from './route_title';

type Modal<Props> = RouteTitle<Props> & {screen: ComponentType<Props>; closeTestID: string};

/** The route of a modal's first screen: a header with a button that closes it, and its props from the parameters. */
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
