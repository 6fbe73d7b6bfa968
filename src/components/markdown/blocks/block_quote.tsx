import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';

import {directionOf} from '../renderer/drawn_text';
import {getMarkdownBlockStyles} from '../styles/styles';

export function MarkdownBlockQuote({children}: {children: ReactNode}) {
  const {quoteBlockIcon} = getMarkdownBlockStyles(useTheme());
  return (
    <View style={[styles.quote, directionOf(children)]} testID='markdown_block_quote'>
      <VimbraIcon name='format-quote-open' size={20} style={[styles.icon, quoteBlockIcon]} />
      <View style={styles.content}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  quote: {flexDirection: 'row', alignItems: 'flex-start'},
  icon: {width: 23},
  content: {flex: 1},
});
