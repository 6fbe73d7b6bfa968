import {Children, cloneElement, Fragment, isValidElement, useContext, type MouseEvent, type ReactNode} from 'react';
import type {TextProps} from 'react-native';
import StyleSheet from 'react-native-web/dist/exports/StyleSheet';
import TextAncestorContext from 'react-native-web/dist/exports/Text/TextAncestorContext';

import {useElement, type ElementProps} from './element';

type Props = ElementProps & Pick<TextProps, 'numberOfLines' | 'selectable'> & {onPress?: (event: MouseEvent) => void};

export default function Text({numberOfLines = 0, selectable, onPress, ...props}: Props) {
  const isInText = useContext(TextAncestorContext);
  const style = [
    numberOfLines > 1 && {WebkitLineClamp: numberOfLines},
    isInText ? styles.textHasAncestor$raw : styles.text$raw,
    numberOfLines === 1 && styles.oneLine,
    numberOfLines > 1 && styles.lines,
    props.style,
    selectable !== undefined && (selectable ? styles.selectable : styles.notSelectable),
    onPress && styles.pressable,
  ];
  if (onPress) {
    props.onClick ??= (event: MouseEvent) => {
      event.stopPropagation();
      onPress(event);
    };
  }
  props.children = apart(props.children);
  if (!isInText) {
    props.dir ??= 'auto';
    if (typeof props.children === 'object') {
      props.children = <TextAncestorContext value>{props.children}</TextAncestorContext>;
    }
  }
  return useElement(isInText ? 'span' : 'div', props, style);
}

/**
 * Gives each text that stands beside others an element to itself. When a browser translates the page, it puts elements
 * of its own in the place of all texts. React can then still change and remove the only text of an element, but no
 * other.
 */
function apart(children: ReactNode): ReactNode {
  if (isValidElement<{children?: ReactNode}>(children) && children.type === Fragment) {
    return cloneElement(children, undefined, apart(children.props.children));
  }
  if (!Array.isArray(children)) {
    return children;
  }
  const parts = Children.toArray(children);
  return parts.every(isWord)
    ? parts.join('')
    : parts.map((part, index) =>
        isWord(part) && /\S/.test(String(part)) ? <span key={index}>{part}</span> : apart(part),
      );
}

const isWord = (part: ReactNode) => typeof part === 'string' || typeof part === 'number';

const text = {
  backgroundColor: 'transparent',
  border: '0 solid black',
  boxSizing: 'border-box',
  color: 'black',
  display: 'inline',
  // `browser_fonts.ts` adds the first of these fonts where the system has no emoji.
  font: '14px BareEmoji, System',
  listStyle: 'none',
  margin: 0,
  padding: 0,
  position: 'relative',
  textAlign: 'start',
  textDecoration: 'none',
  whiteSpace: 'pre-wrap',
  wordWrap: 'break-word',
};

// The toolkit's own styles. If a name ends in `$raw`, it makes one class of the style instead of one for each line.
const styles = StyleSheet.create({
  text$raw: text,
  textHasAncestor$raw: {...text, color: 'inherit', font: 'inherit', textAlign: 'inherit', whiteSpace: 'inherit'},
  oneLine: {maxWidth: '100%', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap', wordWrap: 'normal'},
  lines: {
    display: '-webkit-box',
    maxWidth: '100%',
    overflow: 'clip',
    textOverflow: 'ellipsis',
    WebkitBoxOrient: 'vertical',
  },
  notSelectable: {userSelect: 'none'},
  selectable: {userSelect: 'text'},
  pressable: {cursor: 'pointer'},
});
