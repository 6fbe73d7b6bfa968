import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {Markdown} from '@/components/markdown';
import type {MarkdownProps} from '@/components/markdown/props';
import {TOO_LONG} from '@/components/markdown/too_long';
import {CachedImage, type CachedImageProps} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {WebPicture} from '@/components/pictures/web_picture';
import {ShowMore} from '@/components/show_more';
import {VIEWPORT_IMAGE_ATTACHMENT_OFFSET} from '@/constants/images';
import type {Theme} from '@/constants/themes';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import type {MessageAttachment, MessageAttachmentField} from '@/types/message_attachment';
import {imageCacheId} from '@/utils/image_cache_id';
import {calculateDimensions} from '@/utils/images';
import {cutAttachments, getStatusColors, groupFieldsIntoRows, hasBox} from '@/utils/message_attachment';
import {secureGetFromRecord} from '@/utils/type_tests';
import {isValidUrl} from '@/utils/url/parse';

import {LinkArea} from '../link_area';
import {type PostContext, usePictureWidth} from '../post_context';
import {AttachmentActions} from './actions';
import {getStyles} from './styles';

type Props = {attachment: MessageAttachment; context: PostContext};

/** Attachments in their classic form, for servers that have rich blocks switched off. */
export function MessageAttachments({attachments, context}: {attachments: MessageAttachment[]; context: PostContext}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {drawn, isCut} = cutAttachments(attachments);
  return (
    <View style={styles.stack}>
      {drawn.map((attachment, index) => (
        <View key={index} style={styles.stack}>
          {attachment.pretext ? <AttachmentText value={attachment.pretext} context={context} disableGallery /> : null}
          {hasBox(attachment) && <AttachmentBox attachment={attachment} context={context} />}
        </View>
      ))}
      {isCut && <FormattedText {...TOO_LONG} style={[styles.text, {color: theme.errorTextColor}]} />}
    </View>
  );
}

function AttachmentBox({attachment, context}: Props) {
  const {color, text, thumb_url, fields, footer, footer_icon, actions, image_url} = attachment;
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View style={[styles.box, {borderLeftColor: barColor(color, theme)}]} testID='message_attachment'>
      <View style={styles.top}>
        <View style={[styles.fill, styles.stack]}>
          <AttachmentAuthor {...attachment} />
          <AttachmentTitle attachment={attachment} context={context} />
          {text ? (
            <ShowMore windowShare={0.4}>
              <AttachmentText value={text} context={context} />
            </ShowMore>
          ) : null}
        </View>
        <SmallPicture
          uri={thumb_url}
          id={imageCacheId.attachmentThumbnail(thumb_url)}
          contentFit='contain'
          style={styles.thumbnail}
        />
      </View>
      <AttachmentFields fields={fields} context={context} />
      {footer ? <Byline text={footer} icon={footer_icon} cacheIdOf={imageCacheId.attachmentFooterIcon} /> : null}
      <AttachmentActions actions={actions} context={context} />
      <AttachmentImage uri={image_url} context={context} />
    </View>
  );
}

function barColor(color: string, theme: Theme): string {
  const asked = color.startsWith('#') ? color : secureGetFromRecord(getStatusColors(theme), color);
  return asked ?? changeOpacity(theme.linkColor, 0.6);
}

function AttachmentText({context, ...props}: MarkdownProps & {context: PostContext}) {
  const styles = getStyles(useTheme());
  const layoutWidth = useInnerWidth(context);
  return (
    <View>
      <Markdown {...context} layoutWidth={layoutWidth} baseTextStyle={styles.text} {...props} />
    </View>
  );
}

function AttachmentAuthor({author_name: name, author_icon: icon, author_link: link}: MessageAttachment) {
  if (!name && !icon) {
    return null;
  }
  const byline = (
    <Byline text={name} icon={icon} cacheIdOf={imageCacheId.attachmentAuthorIcon} isLink={Boolean(link)} />
  );
  return link && name ? (
    <LinkArea link={link} label={name}>
      {byline}
    </LinkArea>
  ) : (
    byline
  );
}

type BylineProps = {text: string; icon: string; cacheIdOf: (url: string) => string; isLink?: boolean};

function Byline({text, icon, cacheIdOf, isLink}: BylineProps) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.byline}>
      <SmallPicture uri={icon} id={cacheIdOf(icon)} style={styles.bylineIcon} />
      <Text numberOfLines={1} style={[styles.bylineText, isLink && styles.link]}>
        {text}
      </Text>
    </View>
  );
}

/** A picture that does not load leaves no hole. */
function SmallPicture({uri, ...props}: {uri: string} & CachedImageProps) {
  const {hasFailed, noteFailure} = useFailedUris();
  return isValidUrl(uri) && !hasFailed(uri) ? (
    <CachedImage {...props} source={{uri}} onError={() => noteFailure(uri)} />
  ) : null;
}

function AttachmentTitle({attachment: {title, title_link: link}, context}: Props) {
  const styles = getStyles(useTheme());
  if (!title) {
    return null;
  }
  return link ? (
    <LinkArea link={link} label={title}>
      <Text style={[styles.title, styles.link]}>{title}</Text>
    </LinkArea>
  ) : (
    <AttachmentText
      value={title}
      context={context}
      baseTextStyle={styles.title}
      disableHashtags
      disableAtMentions
      disableGallery
    />
  );
}

function AttachmentFields({fields, context}: {fields: MessageAttachmentField[]; context: PostContext}) {
  const styles = getStyles(useTheme());
  return groupFieldsIntoRows(fields).map((row, rowIndex) => (
    <View key={rowIndex} style={styles.top}>
      {row.map(({title, value}, index) => (
        <View key={index} style={styles.fill}>
          {title ? <Text style={styles.fieldTitle}>{title}</Text> : null}
          <AttachmentText value={value} context={context} disableGallery />
        </View>
      ))}
    </View>
  ));
}

function AttachmentImage({uri, context}: {uri: string; context: PostContext}) {
  const metadata = secureGetFromRecord(context.imagesMetadata, uri);
  const size = calculateDimensions(metadata?.height, metadata?.width, useInnerWidth(context));
  return metadata ? (
    <WebPicture uri={uri} size={size} metadata={metadata} postId={context.postId} location={context.location} />
  ) : null;
}

function useInnerWidth(context: PostContext): number {
  return usePictureWidth(context) - VIEWPORT_IMAGE_ATTACHMENT_OFFSET;
}
