import {memo, useEffect, useRef, type ReactNode} from 'react';
import {defineMessages, useIntl, type MessageDescriptor} from 'react-intl';
import {Text} from 'react-native';

import {ErrorBoundary, ErrorNotice} from '@/components/states/error_boundary';
import {useServerUrl} from '@/database/server_context';
import {preciseNow} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {logError} from '@/utils/log';
import {PostListPerformanceTracker} from '@/utils/post_list_performance';

import {parseMarkdown} from './parser/parse';
import type {MarkdownProps, RenderOptions} from './props';
import {blockRenderers} from './renderer/block_renderers';
import {inlineRenderers} from './renderer/inline_renderers';
import {renderMarkdown} from './renderer/render';
import {useMarkdownSettings} from './settings';
import {transformMessage} from './transforms/transform';

const messages = defineMessages({
  parsing: {id: 'markdown.parse_error', defaultMessage: 'An error occurred while parsing this text'},
  rendering: {id: 'markdown.render_error', defaultMessage: 'An error occurred while rendering this text'},
});

const RENDERING_FAILED = <ErrorNotice message={messages.rendering} />;

/** Draws a text of a user, a server or an integration as a column of blocks. It is parsed again when a prop changes. */
export const Markdown = memo(function Markdown(props: MarkdownProps) {
  const options = {...props, ...useMarkdownSettings(), theme: useTheme()};
  return <ErrorBoundary fallback={RENDERING_FAILED}>{drawMessage(options, useServerUrl())}</ErrorBoundary>;
}, areSameProps);

function drawMessage(options: RenderOptions, serverUrl: string): ReactNode {
  const {value = '', channelId, postId} = options;
  const start = preciseNow();
  let step: keyof typeof messages = 'parsing';
  try {
    const document = transformMessage(parseMarkdown(value, options), {...options, serverUrl});
    step = 'rendering';
    const renderers = {...inlineRenderers(options), ...blockRenderers(options)};
    const blocks = renderMarkdown(document, renderers, options.maxNodes);
    if (channelId && postId && value) {
      PostListPerformanceTracker.trackMarkdownParse(channelId, undefined, postId, value.length, preciseNow() - start);
    }
    return blocks;
  } catch (error) {
    return <Failure message={messages[step]} logText={`An error occurred while ${step} Markdown`} error={error} />;
  }
}

function Failure({message, logText, error}: {message: MessageDescriptor; logText: string; error: unknown}) {
  const first = useRef({logText, error});
  useEffect(() => logError(first.current.logText, first.current.error), []);
  return <Text style={{...typography(), color: useTheme().errorTextColor}}>{useIntl().formatMessage(message)}</Text>;
}

/** The keys of a user come in a new list each time they are read, so they are compared by content. */
function areSameProps(before: Record<string, unknown>, after: Record<string, unknown>): boolean {
  return Object.keys({...before, ...after}).every((name) =>
    name === 'mentionKeys' || name === 'highlightKeys'
      ? JSON.stringify(before[name]) === JSON.stringify(after[name])
      : before[name] === after[name],
  );
}
