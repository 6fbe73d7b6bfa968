import {type ComponentType, useMemo} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';

import {navigateBack} from '@/managers/navigation/navigate';
import {usePropsFromParams} from '@/managers/navigation/params';
import {useTheme} from '@/theme/provider';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {useNavigationHeader} from './hooks';
import {getModalHeaderOptions} from './options';

type Modal<Props> = {title: MessageDescriptor; screen: ComponentType<Props>; closeTestID: string};

/** The route of a modal's first screen: a header with a button that closes it, and its props from the parameters. */
export function modalRoute<Props extends object>({title, screen: Screen, closeTestID}: Modal<Props>): ComponentType {
  return function ModalRoute() {
    const headerTitle = useIntl().formatMessage(title);
    const theme = useTheme();
    const close = usePreventDoubleTap(navigateBack);
    const headerOptions = useMemo(
      () => ({...getModalHeaderOptions(theme, close, closeTestID), headerTitle}),
      [theme, close, headerTitle],
    );
    useNavigationHeader({showWhenPushed: true, headerOptions});
    return <Screen {...usePropsFromParams<Props>()} />;
  };
}
