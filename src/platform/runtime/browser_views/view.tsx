import {useContext} from 'react';
import StyleSheet from 'react-native-web/dist/exports/StyleSheet';
import TextAncestorContext from 'react-native-web/dist/exports/Text/TextAncestorContext';

import {useElement, type ElementProps} from './element';

export default function View(props: ElementProps) {
  const isInText = useContext(TextAncestorContext);
  return useElement('div', props, [styles.view$raw, isInText && styles.inline, props.style]);
}

// The toolkit's own styles. If a name ends in `$raw`, it makes one class of the style instead of one for each line.
const styles = StyleSheet.create({
  view$raw: {
    alignContent: 'flex-start',
    alignItems: 'stretch',
    backgroundColor: 'transparent',
    border: '0 solid black',
    boxSizing: 'border-box',
    display: 'flex',
    flexBasis: 'auto',
    flexDirection: 'column',
    flexShrink: 0,
    listStyle: 'none',
    margin: 0,
    minHeight: 0,
    minWidth: 0,
    padding: 0,
    position: 'relative',
    textDecoration: 'none',
    zIndex: 0,
  },
  inline: {display: 'inline-flex'},
});
