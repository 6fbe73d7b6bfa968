import {type IntlShape, type MessageDescriptor, useIntl} from 'react-intl';

export type RouteTitle<Props> = {
  /** A message, or what makes the title from the route's props. */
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
