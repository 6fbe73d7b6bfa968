import {Children, createContext, useContext, type ReactNode} from 'react';
import {StyleSheet, Text, View, type StyleProp, type TextStyle} from 'react-native';

import {TaskText} from '../inline/checkbox';
import {directionOf, textOf} from '../renderer/drawn_text';

type ListProps = {ordered: boolean; start: number; items: ReactNode[]};
type ItemProps = {
  index?: number;
  isTask?: boolean;
  level: number;
  bulletStyle?: StyleProp<TextStyle>;
  children: ReactNode;
};

/** Set inside a task. A task has no bullet whose width would indent a list inside it, so such a list indents itself. */
const InTask = createContext(false);

/** The number of digits of the last number in the enclosing list; 0 in a list with bullets. */
const Digits = createContext(0);

export function MarkdownList({ordered, start, items}: ListProps) {
  return (
    <Digits value={ordered ? String(start + items.length - 1).length : 0}>
      <View role='list' style={useContext(InTask) && styles.nested}>
        {items}
      </View>
    </Digits>
  );
}

export function MarkdownListItem({index, isTask, level, bulletStyle, children}: ItemProps) {
  const digits = useContext(Digits);
  const hasMark = digits > 0 || !isTask;
  const bullet = level % 2 === 0 ? '◦' : '•';
  return (
    <View role='listitem' style={[styles.item, directionOf(children)]}>
      {hasMark && (
        <Text selectable={false} style={[bulletStyle, styles.bullet, digits > 0 && {minWidth: 9 * digits + 7}]}>
          {digits ? `${index}.` : bullet}
        </Text>
      )}
      <InTask value={!hasMark}>
        <TaskText value={isTask ? textOf(Children.toArray(children)[0]).trim() : ''}>
          <View style={styles.content}>{children}</View>
        </TaskText>
      </InTask>
    </View>
  );
}

const styles = StyleSheet.create({
  item: {flexDirection: 'row', alignItems: 'flex-start'},
  nested: {marginStart: 20},
  bullet: {minWidth: 15, marginEnd: 5, textAlign: 'right'},
  content: {flex: 1},
});
