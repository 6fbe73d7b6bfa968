import {createContext, useContext, type ReactNode} from 'react';
import {StyleSheet, Text, View, type StyleProp, type TextStyle} from 'react-native';

type ListProps = {ordered: boolean; start: number; items: ReactNode[]};
type ItemProps = {
  index?: number;
  isTask?: boolean;
  level: number;
  bulletStyle?: StyleProp<TextStyle>;
  children: ReactNode;
};

/** How many digits the last number of the list around has: 0 in a list with bullets. */
const Digits = createContext(0);

export function MarkdownList({ordered, start, items}: ListProps) {
  return (
    <Digits value={ordered ? String(start + items.length - 1).length : 0}>
      <View role='list'>{items}</View>
    </Digits>
  );
}

export function MarkdownListItem({index, isTask, level, bulletStyle, children}: ItemProps) {
  const digits = useContext(Digits);
  const bullet = level % 2 === 0 ? '◦' : '•';
  return (
    <View role='listitem' style={styles.item}>
      {(digits > 0 || !isTask) && (
        <Text selectable={false} style={[bulletStyle, styles.bullet, {minWidth: digits ? 9 * digits + 7 : 15}]}>
          {digits ? `${index}.` : bullet}
        </Text>
      )}
      <View style={styles.content}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  item: {flexDirection: 'row', alignItems: 'flex-start'},
  bullet: {marginRight: 5, textAlign: 'right'},
  content: {flex: 1},
});
