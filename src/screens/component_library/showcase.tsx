import {Fragment, type ReactNode} from 'react';
import {Text, View} from 'react-native';

import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import type {Edited} from './editors';

type Props<Varied> = {
  editors: Edited<unknown>[];
  /** The values of each dropdown. There is an instance for every combination, and the first prop changes slowest. */
  varied: {[Name in keyof Varied]: readonly Varied[Name][]};
  draw: (props: Partial<Varied>) => ReactNode;
  /** The instances are small: they keep their own width and stand side by side. */
  inline?: boolean;
};

/** The editors' rows, and under them the instances of a component. */
export function Showcase<Varied extends Record<string, string>>({editors, varied, draw, inline}: Props<Varied>) {
  const styles = getStyles(useTheme());
  const lists = Object.entries<readonly string[]>(varied);
  const captioned = lists.filter(([, values]) => values.length > 1).reverse();
  const combinations = lists.reduce<Partial<Varied>[]>(
    (before, [name, values]) => before.flatMap((props) => values.map((value) => ({...props, [name]: value}))),
    [{}],
  );
  return (
    <>
      <View style={styles.editors}>
        {editors.map(({name, row}) => (
          <Fragment key={name}>{row}</Fragment>
        ))}
      </View>
      <View style={[styles.instances, inline && styles.wrapping]}>
        {combinations.map((props) => (
          <View key={JSON.stringify(props)} style={[styles.instance, inline && styles.narrow]}>
            {captioned.length > 0 && (
              <Text style={styles.caption}>PROPS: {captioned.map(([name]) => `${name}: ${props[name]}, `)}</Text>
            )}
            {draw(props)}
          </View>
        ))}
      </View>
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  editors: {gap: 16, paddingHorizontal: 15},
  instances: {gap: 16, padding: 15, paddingVertical: 24},
  wrapping: {flexDirection: 'row', flexWrap: 'wrap'},
  instance: {gap: 4},
  narrow: {alignItems: 'flex-start'},
  caption: {...typography('Body', 75), color: dimmedColor(theme)},
}));
