import {Children, type ReactNode} from 'react';
import {useIntl, type PrimitiveType} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {LINK_PROPS} from '@/components/press/pressable_text';

/** The value for a tag, such as "<b>", is a function that draws what the tag contains. */
type MessageValues = Record<string, PrimitiveType | ReactNode | ((parts: ReactNode[]) => ReactNode)>;

type Props = Omit<TextProps, 'children' | 'id'> & {id: string; defaultMessage?: string; values?: MessageValues};

export function FormattedText({id, defaultMessage = '', values, ...props}: Props) {
  const message = useIntl().formatMessage({id, defaultMessage}, values);
  return (
    <Text {...(props.onPress && LINK_PROPS)} {...props}>
      {Children.toArray(message)}
    </Text>
  );
}
