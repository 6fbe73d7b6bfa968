import {Children} from 'react';
import {StyleSheet, Text} from 'react-native';

import {getScheme} from '@/utils/url/parse';

import {EditedIndicator} from '../edited_indicator';
import {MarkdownImage} from '../image/markdown_image';
import {MarkTableImage} from '../image/table_image';
import {InlineActionButton} from '../inline/action_link';
import {AtMention} from '../inline/at_mention';
import {ChannelMention} from '../inline/channel_mention';
import {Checkbox} from '../inline/checkbox';
import {InlineEntityLink} from '../inline/entity_link';
import {Hashtag} from '../inline/hashtag';
import {MarkdownLink, parseLinkLiteral} from '../inline/link';
import {LatexInline} from '../latex/latex_inline';
import type {RenderOptions} from '../props';
import {computeTextStyle, getMarkdownTextStyles, isHeading, withoutHeadings} from '../styles/styles';
import type {NodeProps, Renderers} from './render';
import {textRenderers} from './text_renderers';

/** Draws what stands inside a line of a message. */
export function inlineRenderers(options: RenderOptions): Renderers {
  const {theme, baseTextStyle, isUnsafeLinksPost} = options;
  const textStyles = getMarkdownTextStyles(theme);
  const styleIn = (context: string[]) => computeTextStyle(textStyles, baseTextStyle, context);

  function run(text: string, context: string[]) {
    // The paragraph already has the base style, so its plain words need no element of their own.
    if (context.at(-1) === 'paragraph') {
      return text;
    }
    const isFlattened = options.disableHeading && context.some(isHeading);
    const style = styleIn(isFlattened ? ['strong', ...withoutHeadings(context)] : context);
    const mark = context.includes('mention_highlight') && {backgroundColor: theme.mentionHighlightBg};
    return <Text style={[style, mark]}>{text}</Text>;
  }

  /** The colour of a link, in the font of the text around it. */
  const linkStyleIn = (context: string[]) => [styleIn(context), {color: theme.linkColor}];

  function link({href, children}: NodeProps<'link'>) {
    if (isUnsafeLinksPost || options.disableLinks) {
      return run(href, []);
    }
    if (getScheme(href) !== 'qxaction') {
      return (
        <MarkdownLink href={href} onLinkLongPress={options.onLinkLongPress}>
          {children}
        </MarkdownLink>
      );
    }
    return (
      <InlineActionButton
        href={href}
        postId={options.allowInlineActions ? options.postId : undefined}
        baseTextStyle={baseTextStyle}
        qxBlocksActionCookie={options.qxBlocksActionCookie}
        integrationFormat={options.integrationFormat}
      >
        {children}
      </InlineActionButton>
    );
  }

  function image({src, alt, size, linkDestination = '', ...placement}: NodeProps<'image'>) {
    const {context} = placement;
    const {imagesMetadata, location, postId, disableGallery = !location} = options;
    if (!imagesMetadata || isUnsafeLinksPost) {
      // The image is replaced by a link, because the message may contain nothing else.
      const text = run(alt || src, [...context, 'link']);
      return context.includes('link') ? text : link({...placement, href: src, children: Children.toArray(text)});
    }
    // Inside a link, a press must follow the link.
    const disabled = disableGallery || context.includes('link');
    const shared = {source: src, alt: alt || linkDestination, imagesMetadata, location, postId, disabled};
    if (context.includes('table')) {
      return <MarkTableImage {...shared} />;
    }
    return (
      <MarkdownImage
        {...shared}
        sourceSize={size}
        isReplyPost={options.isReplyPost}
        layoutWidth={options.layoutWidth}
        layoutHeight={options.layoutHeight}
        errorTextStyle={[styleIn(context), textStyles.error]}
      />
    );
  }

  return {
    ...textRenderers(theme, baseTextStyle),
    link,
    image,
    text: ({literal, context}) =>
      run(options.normalizeLinks && context.includes('link') ? parseLinkLiteral(literal) : literal, context),
    htmlInline: ({literal, context}) => run(literal, context),
    atMention: ({mentionName, context}) =>
      options.disableAtMentions ? (
        run(`@${mentionName}`, context)
      ) : (
        <AtMention
          mentionName={mentionName}
          mentionKeys={options.mentionKeys}
          isKeyword={context.includes('mention_highlight')}
          channelId={options.channelId}
          location={options.location}
          isSearchResult={options.isSearchResult}
          disableAtChannelMentionHighlight={options.disableAtChannelMentionHighlight}
          textStyle={styleIn(context.filter((name) => name !== 'mention_highlight'))}
        />
      ),
    channelLink: ({channelName, context}) =>
      options.disableChannelLink || isUnsafeLinksPost ? (
        run(`~${channelName}`, context)
      ) : (
        <ChannelMention
          channelName={channelName}
          channelId={options.channelId}
          channelMentions={options.channelMentions}
          textStyle={styleIn(context)}
        />
      ),
    hashtag: ({hashtag, context}) =>
      options.disableHashtags || isUnsafeLinksPost ? (
        run(`#${hashtag}`, context)
      ) : (
        <Hashtag hashtag={hashtag} channelId={options.channelId} linkStyle={linkStyleIn(context)} />
      ),
    // A formula can draw any address, so in a link it stays as it was written.
    latexInline: ({latexCode, context}) =>
      options.enableInlineLatex && !isUnsafeLinksPost && !context.includes('link') ? (
        <LatexInline content={latexCode} baseFontSize={StyleSheet.flatten(baseTextStyle)?.fontSize} />
      ) : (
        run(`$${latexCode}$`, context)
      ),
    checkbox: ({isChecked}) => <Checkbox isChecked={isChecked} />,
    inline_entity_link: ({entityType, entityId, linkUrl}) => (
      <InlineEntityLink entityType={entityType} entityId={entityId} linkUrl={linkUrl} />
    ),
    editedIndicator: () => <EditedIndicator baseTextStyle={baseTextStyle} />,
  };
}
