import {createContext, isValidElement, useContext, type ReactNode} from 'react';
import {Text, View, type DimensionValue} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useIsCopyProtected} from '@/utils/copy_protection';

import {textOf} from '../renderer/drawn_text';

type TableProps = {
  rows: ReactNode[];
  /** The least width of each column that is shown. */
  wordWidths: number[];
  width: DimensionValue;
};
type RowProps = {isFirstRow: boolean; cells: ReactNode[]};
type CellProps = {align?: string; isFirstCell: boolean; isHeader: boolean; children: ReactNode};

const WordWidths = createContext<number[]>([]);
const LeastWidth = createContext(0);

export function TableGrid({rows, wordWidths, width}: TableProps) {
  return (
    <View role='table' style={[getStyles(useTheme()).table, {width}]}>
      <WordWidths value={wordWidths}>{rows}</WordWidths>
    </View>
  );
}

/** The texts of all cells, taken from the drawn rows. */
export function textsIn(rows: ReactNode[]): string[][] {
  return rows.filter((row) => isValidElement<RowProps>(row)).map((row) => row.props.cells.map(textOf));
}

export function MarkdownTableRow({isFirstRow, cells}: RowProps) {
  const styles = getStyles(useTheme());
  return (
    <View role='row' style={[styles.row, isFirstRow ? styles.headerRow : styles.laterRow]}>
      {useContext(WordWidths).map((width, column) => (
        <LeastWidth key={column} value={width}>
          {cells[column]}
        </LeastWidth>
      ))}
    </View>
  );
}

export function MarkdownTableCell({align, isFirstCell, isHeader, children}: CellProps) {
  const styles = getStyles(useTheme());
  const textAlign = align === 'center' || align === 'right' ? align : 'left';
  return (
    <View
      role={isHeader ? 'columnheader' : 'cell'}
      style={[styles.cell, {minWidth: useContext(LeastWidth)}, !isFirstCell && styles.laterCell]}
    >
      <Text selectable={!useIsCopyProtected()} style={{textAlign}}>
        {children}
      </Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const borderColor = changeOpacity(theme.centerChannelColor, 0.2);
  return {
    table: {borderWidth: 1, borderColor},
    row: {flexDirection: 'row'},
    headerRow: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.1)},
    laterRow: {borderTopWidth: 1, borderColor},
    cell: {flex: 1, padding: 8},
    laterCell: {borderLeftWidth: 1, borderColor},
  };
});
