import type {ReactNode} from 'react';
import {StyleSheet, useWindowDimensions, View} from 'react-native';

import {ClippedPreview} from '@/components/show_more/clipped_preview';
import {Screens} from '@/constants/screens';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {device, useIsTablet} from '@/platform/device';

import {getTableLayout, previewCountIn, widthsOfWords} from './layout';
import {TableGrid, textsIn} from './table';

const MAX_HEIGHT = 300;
const ROOM_FOR_BUTTON = 14;

/** The first rows and columns of a table. A press opens all of it on a screen of its own. */
export function MarkdownTable({numColumns, rows}: {numColumns: number; rows: ReactNode[]}) {
  const screen = {...useWindowDimensions(), isTablet: useIsTablet()};
  const previewCount = previewCountIn(screen.width);
  const shownRows = rows.slice(0, previewCount);
  const wordWidths = widthsIn(shownRows);
  const {min, max} = getTableLayout(numColumns, screen, wordWidths).previewWidth;

  function openWhole() {
    const allWidths = widthsIn(rows);
    const {fullWidth} = getTableLayout(numColumns, screen, allWidths);
    setCallback(Screens.TABLE, () => <TableGrid rows={rows} wordWidths={allWidths} width={fullWidth} />);
    navigateToScreen(Screens.TABLE);
  }

  return (
    <View style={[styles.roomForButton, {maxWidth: max + ROOM_FOR_BUTTON}]}>
      <ClippedPreview
        alwaysExpands
        maxHeight={MAX_HEIGHT}
        contentMinWidth={min}
        hasMoreBelow={rows.length > previewCount}
        hasMoreRight={numColumns > previewCount}
        onExpand={openWhole}
        testID='markdown_table'
      >
        <TableGrid rows={shownRows} wordWidths={wordWidths.slice(0, previewCount)} width='100%' />
      </ClippedPreview>
    </View>
  );
}

/** Measuring takes its time, so a long table in a list is measured only as far as it shows. */
function widthsIn(rows: ReactNode[]) {
  return widthsOfWords(textsIn(rows), device.textScale);
}

const styles = StyleSheet.create({roomForButton: {paddingRight: ROOM_FOR_BUTTON, paddingBottom: ROOM_FOR_BUTTON}});
