import {type IntlShape, type MessageDescriptor, useIntl} from 'react-intl';

export type RouteTitle<Props> = {
  /** Either a message, or a function that makes the title from the props of the screen. */
  title: MessageDescriptor | ((props: Props, intl: IntlShape) => string);
  subtitle?: (props: Props, intl: IntlShape) => string | undefined;
};

export function useRouteTitle<Props>({title, subtitle}: RouteTitle<Props>, props: Props) {
  const intl = useIntl();
  return {
    title: typeof title === 'function' ? title(props, intl) : intl.formatMessage(title),
    subtitle: subtitle?.(props, intl),
  };
}
