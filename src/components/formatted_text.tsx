import {Children, type ReactNode} from 'react';
import {useIntl, type PrimitiveType} from 'react-intl';
import {Text, type TextProps} from 'react-native';

/** A function draws what stands inside the tag of its name. */
export type MessageValues = Record<string, PrimitiveType | ReactNode | ((parts: ReactNode[]) => ReactNode)>;

type Props = Omit<TextProps, 'children' | 'id'> & {id: string; defaultMessage?: string; values?: MessageValues};

export function FormattedText({id, defaultMessage = '', values, ...props}: Props) {
  const message = useIntl().formatMessage({id, defaultMessage}, values);
  return (
    <Text {...(props.onPress && LINK)} {...props}>
      {Children.toArray(message)}
    </Text>
  );
}

/** A browser presses by Enter only the links that have an address. */
const LINK = {
  role: 'link',
  onKeyDown(event: {key?: string; currentTarget: unknown; stopPropagation(): void}) {
    if (event.key === 'Enter' && isClickable(event.currentTarget)) {
      event.stopPropagation();
      event.currentTarget.click();
    }
  },
} as const;

function isClickable(element: unknown): element is {click(): void} {
  return typeof element === 'object' && element !== null && 'click' in element;
}
