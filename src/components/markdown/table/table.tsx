import {createContext, useContext, type ReactNode} from 'react';
import {Text, View, type DimensionValue} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useIsCopyProtected} from '@/utils/copy_protection';

type TableProps = {rows: ReactNode[]; width: DimensionValue; maxColumns?: number};
type CellProps = {align?: string; isFirstCell: boolean; children: ReactNode};

const MaxColumns = createContext(Infinity);

export function TableGrid({rows, width, maxColumns = Infinity}: TableProps) {
  return (
    <View role='table' style={[getStyles(useTheme()).table, {width}]}>
      <MaxColumns value={maxColumns}>{rows}</MaxColumns>
    </View>
  );
}

export function MarkdownTableRow({isFirstRow, cells}: {isFirstRow: boolean; cells: ReactNode[]}) {
  const styles = getStyles(useTheme());
  return (
    <View role='row' style={[styles.row, isFirstRow ? styles.headerRow : styles.laterRow]}>
      {cells.slice(0, useContext(MaxColumns))}
    </View>
  );
}

export function MarkdownTableCell({align, isFirstCell, children}: CellProps) {
  const styles = getStyles(useTheme());
  const textAlign = align === 'center' || align === 'right' ? align : 'left';
  return (
    <View role='cell' style={[styles.cell, !isFirstCell && styles.laterCell]}>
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
