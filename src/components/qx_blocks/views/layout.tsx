import {use} from 'react';
import {View} from 'react-native';

import {ClippedPreview} from '@/components/show_more/clipped_preview';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';
import {getStatusColors} from '@/utils/message_attachment';
import {secureGetFromRecord} from '@/utils/type_tests';

import {QxBlocksLayoutWidthContext, QxBlocksRenderContext, useBlockSetting} from '../context';
import type {QxBlock, QxColumnSet, QxContainer} from '../model';
import {Collapsible} from './collapsible';
import {ButtonElement, DividerBlock, StaticSelectElement, TextBlock} from './elements';
import {ImageBlock} from './image';

const GAP = {none: 0, small: 8, medium: 12, large: 16, xlarge: 20};
const MAX_HEIGHT = {none: undefined, small: 160, medium: 280, large: 420};
const INSET = 12;
const ACCENT_WIDTH = 4;

export function ContainerBlock(block: Omit<QxContainer, 'type'>) {
  const {content, border, accent_color: accent, flow, background, gap = 'medium', max_height = 'none'} = block;
  const theme = useTheme();
  const styles = getStyles(theme);
  const setting = useBlockSetting();
  const outerWidth = use(QxBlocksLayoutWidthContext);
  const [width, measure] = useMeasuredSize('width');
  const maxHeight = MAX_HEIGHT[max_height];
  const isRow = flow === 'horizontal';

  function openWhole() {
    setCallback(Screens.QX_BLOCKS_CONTENT, () => (
      <QxBlocksRenderContext value={setting}>
        <ContainerBlock content={[{...block, type: 'container', max_height: 'none'}]} />
      </QxBlocksRenderContext>
    ));
    navigateToScreen(Screens.QX_BLOCKS_CONTENT);
  }

  if (content.length === 0) {
    return null;
  }
  const members = (
    <View style={[isRow && styles.row, {gap: GAP[gap]}]} onLayout={measure}>
      <QxBlocksLayoutWidthContext value={width ?? outerWidth}>
        {content.map((member, index) => (
          <BlockSwitch key={index} block={member} isInRow={isRow} />
        ))}
      </QxBlocksLayoutWidthContext>
    </View>
  );
  return (
    <View
      style={[
        styles.container,
        (border || Boolean(accent)) && styles.inset,
        border && styles.border,
        background === 'gray' && styles.gray,
        accent ? {borderLeftWidth: ACCENT_WIDTH, borderLeftColor: accentColor(accent, theme)} : undefined,
      ]}
    >
      {maxHeight ? (
        <ClippedPreview
          maxHeight={maxHeight}
          containerPadding={border ? INSET : 0}
          onExpand={openWhole}
          testID='qx_blocks.container.bounded'
        >
          {members}
        </ClippedPreview>
      ) : (
        members
      )}
    </View>
  );
}

function accentColor(accent: string, theme: Theme): string {
  const named = {...getStatusColors(theme), default: changeOpacity(theme.buttonBg, 0.32)};
  return secureGetFromRecord(named, accent) ?? accent;
}

function BlockSwitch({block, isInRow}: {block: QxBlock; isInRow: boolean}) {
  switch (block.type) {
    case 'text':
      return <TextBlock {...block} />;
    case 'image':
      return <ImageBlock {...block} />;
    case 'divider':
      return <DividerBlock isInRow={isInRow} />;
    case 'button':
      return <ButtonElement {...block} />;
    case 'static_select':
      return <StaticSelectElement {...block} />;
    case 'container':
      return <ContainerBlock {...block} />;
    case 'column_set':
      return <ColumnSetBlock {...block} />;
    case 'collapsible':
      return (
        <Collapsible header={<ContainerBlock content={block.header} />} startsOpen={block.collapsed === false}>
          <ContainerBlock content={block.content} />
        </Collapsible>
      );
    case 'column':
      return null;
  }
}

function ColumnSetBlock({columns, gap = 'medium'}: QxColumnSet) {
  const styles = getStyles(useTheme());
  const filled = columns.filter(({items}) => items.length > 0);
  return filled.length > 0 ? (
    <View style={[styles.columns, {gap: GAP[gap]}]}>
      {filled.map((column, index) => (
        <View key={index} style={[styles.container, column.width === 'stretch' && styles.stretch]}>
          <ContainerBlock content={column.items} gap={column.gap} />
        </View>
      ))}
    </View>
  ) : null;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  container: {flexShrink: 1, minWidth: 0},
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start'},
  inset: {padding: INSET, maxWidth: 700},
  border: {borderWidth: 1, borderRadius: 4, borderColor: changeOpacity(theme.centerChannelColor, 0.16)},
  gray: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.04)},
  columns: {width: '100%', flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center'},
  stretch: {flexGrow: 1, flexBasis: 120},
}));
