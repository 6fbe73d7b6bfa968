import type {ReactNode} from 'react';
import {StyleSheet, useWindowDimensions, View} from 'react-native';

import {ClippedPreview} from '@/components/show_more/clipped_preview';
import {Screens} from '@/constants/screens';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {device, useIsTablet} from '@/platform/device';

import {getTableLayout, widthsOfWords} from './layout';
import {TableGrid, textsIn} from './table';

const MAX_HEIGHT = 300;
/** In wider columns, on a desktop, the eye would lose its row. */
const MAX_COLUMN_WIDTH = 320;

/** The first rows and columns of a table. A press opens all of it on a screen of its own. */
export function MarkdownTable({numColumns, rows}: {numColumns: number; rows: ReactNode[]}) {
  const wordWidths = widthsOfWords(textsIn(rows), device.textScale);
  const {previewCount, previewWidth, fullWidth} = getTableLayout(
    numColumns,
    {...useWindowDimensions(), isTablet: useIsTablet()},
    wordWidths,
  );

  function openWhole() {
    setCallback(Screens.TABLE, () => <TableGrid rows={rows} wordWidths={wordWidths} width={fullWidth} />);
    navigateToScreen(Screens.TABLE);
  }

  return (
    <View style={[styles.roomForButton, {maxWidth: numColumns * MAX_COLUMN_WIDTH}]}>
      <ClippedPreview
        alwaysExpands
        maxHeight={MAX_HEIGHT}
        contentWidth={previewWidth}
        hasMoreBelow={rows.length > previewCount}
        hasMoreRight={numColumns > previewCount}
        onExpand={openWhole}
        testID='markdown_table'
      >
        <TableGrid rows={rows.slice(0, previewCount)} wordWidths={wordWidths.slice(0, previewCount)} width='100%' />
      </ClippedPreview>
    </View>
  );
}

const styles = StyleSheet.create({roomForButton: {paddingRight: 14, paddingBottom: 14}});
