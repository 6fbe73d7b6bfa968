import type {ReactNode} from 'react';
import {StyleSheet, Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {device} from '@/platform/device';
import {isCopyProtected} from '@/utils/copy_protection';

import {MarkdownBlockQuote} from '../blocks/block_quote';
import {MarkdownList, MarkdownListItem} from '../blocks/list';
import {MarkdownCodeBlock} from '../code/code_block';
import {LatexCodeBlock} from '../latex/latex_code_block';
import type {RenderOptions} from '../props';
import {getMarkdownBlockStyles, getMarkdownTextStyles} from '../styles/styles';
import {MarkdownTable} from '../table/preview';
import {MarkdownTableCell, MarkdownTableRow} from '../table/table';
import {TOO_LONG} from '../too_long';
import type {NodeProps, Renderers} from './render';

/** Draws the paragraphs of a message, and the blocks that contain other content. */
export function blockRenderers(options: RenderOptions): Renderers {
  const {theme, baseTextStyle} = options;
  const blockStyles = getMarkdownBlockStyles(theme);
  // On a touch screen, a long press must open the options of the message instead of selecting text.
  const selectable = device.hasMouse() && !isCopyProtected();
  const gapUnless = (first: boolean) => !first && blockStyles.adjacentParagraph;
  const spaced = (first: boolean, block: ReactNode) => <View style={gapUnless(first)}>{block}</View>;
  const paragraph = (first: boolean, content: ReactNode) => (
    <Text selectable={selectable} style={[baseTextStyle, gapUnless(first)]}>
      {content}
    </Text>
  );

  function heading({level, children, first}: NodeProps<'heading'>) {
    if (options.disableHeading) {
      return paragraph(first, children);
    }
    return (
      <Text role='heading' aria-level={level} selectable={selectable} style={getMarkdownTextStyles(theme).headingText}>
        {children}
      </Text>
    );
  }

  function codeBlock({literal, language, first}: NodeProps<'codeBlock'>) {
    const content = literal.replace(/\n$/, '');
    if (language === 'latex' && options.enableLatex && !options.isUnsafeLinksPost) {
      const fontSize = StyleSheet.flatten(baseTextStyle)?.fontSize;
      return spaced(first, <LatexCodeBlock content={content} baseFontSize={fontSize} />);
    }
    return spaced(first, <MarkdownCodeBlock content={content} language={language} />);
  }

  const blockQuote = ({children, first}: NodeProps<'blockQuote'>) =>
    spaced(first, <MarkdownBlockQuote>{children}</MarkdownBlockQuote>);
  const table = ({numColumns, children, first}: NodeProps<'table'>) =>
    spaced(first, <MarkdownTable numColumns={numColumns} rows={children} />);

  return {
    // In a browser, a single text becomes part of the paragraph's own element, which keeps the page smaller.
    paragraph: ({children, first}) =>
      children.length > 0 ? paragraph(first, children.length === 1 ? children[0] : children) : null,
    heading,
    htmlBlock: ({literal, first}) => paragraph(first, literal),
    thematicBreak: () => <View role='separator' style={blockStyles.horizontalRule} />,
    codeBlock: options.disableCodeBlock ? undefined : codeBlock,
    blockQuote: options.disableBlockQuote ? undefined : blockQuote,
    list: ({ordered, start, children, context, first}) =>
      spaced(first || context.includes('item'), <MarkdownList ordered={ordered} start={start} items={children} />),
    item: ({index, isTask, context, children}) => (
      <MarkdownListItem
        index={index}
        isTask={isTask}
        level={context.filter((name) => name === 'list').length}
        bulletStyle={baseTextStyle}
      >
        {children}
      </MarkdownListItem>
    ),
    table: options.disableTables ? undefined : table,
    table_row: ({children, first}) => <MarkdownTableRow isFirstRow={first} cells={children} />,
    table_cell: ({align, context, children, first}) => (
      <MarkdownTableCell align={align} isFirstCell={first} isHeader={context.includes('table_header_row')}>
        {children}
      </MarkdownTableCell>
    ),
    maxNodesWarning: ({first}) => (
      <FormattedText {...TOO_LONG} style={[baseTextStyle, {color: theme.errorTextColor}, gapUnless(first)]} />
    ),
  };
}
