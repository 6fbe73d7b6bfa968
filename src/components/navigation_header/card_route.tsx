import type {ComponentType} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';

import {usePropsFromParams} from '@/managers/navigation/params';
import {useTheme} from '@/theme/provider';

import {useNavigationHeader} from './hooks';
import {getHeaderOptions} from './options';
import {NavigationHeaderTitle} from './title';

type Card<Props> = {
  /** A message, or what makes the title from the route's props. */
  title: MessageDescriptor | ((props: Props) => string);
  subtitle?: (props: Props) => string | undefined;
  screen: ComponentType<Props>;
};

/** The route of a screen that is pushed as a card: a header with the way back, and its props from the parameters. */
export function cardRoute<Props extends object>({title, subtitle, screen: Screen}: Card<Props>): ComponentType {
  return function CardRoute() {
    const intl = useIntl();
    const props = usePropsFromParams<Props>();
    const titleText = typeof title === 'function' ? title(props) : intl.formatMessage(title);
    useNavigationHeader({
      showWhenPushed: true,
      headerOptions: {
        ...getHeaderOptions(useTheme()),
        headerTitle: () => <NavigationHeaderTitle title={titleText} subtitle={subtitle?.(props)} />,
      },
    });
    return <Screen {...props} />;
  };
}
