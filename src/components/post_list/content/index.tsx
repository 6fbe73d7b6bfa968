import type {ReactNode} from 'react';

import {InteractiveMessages} from '@/components/qx_blocks/interactive_messages';
import type {PostModel} from '@/database/models/post';
import {readAttachments} from '@/utils/message_attachment';
import {hasInteractivePostContent, imagesOf, metadataOf, propsOf} from '@/utils/post';
import {isYoutubeLink} from '@/utils/url/links';

import {MessageAttachments} from './attachments';
import {embedsOf} from './embeds';
import {ImagePreview} from './image_preview';
import {Opengraph} from './link_preview';
import {PermalinkPreview} from './permalink_preview';
import type {PostContext} from './post_context';
import {VideoPreview} from './video_preview';

type Props = Pick<PostContext, 'location' | 'isReplyPost' | 'layoutWidth'> & {
  post: PostModel;
  qxBlocksEnabled: boolean;
  /** The buttons and menus that an app shows under the post. */
  bindings?: ReactNode;
};

/** Shows what belongs under a post's text: its interactive blocks if it has any, else a preview of its first embed. */
export function Content({post, qxBlocksEnabled, bindings, ...shown}: Props) {
  const props = propsOf(post);
  const context = {...shown, postId: post.id, channelId: post.channelId, imagesMetadata: imagesOf(post)};
  if (hasInteractivePostContent(post, qxBlocksEnabled)) {
    return <InteractiveMessages {...context} postProps={props} />;
  }

  const embeds = embedsOf(metadataOf(post));
  const {type, url = '', data} = embeds.at(0) ?? {};
  switch (type || 'app_bindings') {
    case 'image':
      return <ImagePreview link={url} context={context} />;
    case 'opengraph':
      if (isYoutubeLink(url)) {
        return <VideoPreview link={url} context={context} />;
      }
      return props.remove_link_preview === 'true' ? null : <Opengraph embeds={embeds} context={context} />;
    case 'message_attachment':
      return <MessageAttachments attachments={readAttachments(props.attachments)} context={context} />;
    case 'app_bindings':
      return bindings;
    case 'permalink':
      return <PermalinkPreview embedData={data} location={shown.location} />;
    default:
      return null;
  }
}
