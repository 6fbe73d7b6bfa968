import {useMemo} from 'react';
import {useIntl} from 'react-intl';

import {postActionWithCookie} from '@/actions/remote/integration';
import type {ScreenName} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {noteStay} from '@/managers/choice';
import {handleGotoLocation} from '@/managers/navigation/goto_location';
import {tellingFailure} from '@/managers/snack_bar';
import type {PostMetadata, PostProps} from '@/types/post';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {ensureString} from '@/utils/type_tests';

import {BlockRenderer} from './block_renderer';
import type {BlockAction} from './context';
import {getPostInteractiveIntegrationFormat, translatePostProps} from './translation/post_props';

type Props = {
  postProps: PostProps;
  postId: string;
  channelId: string;
  location: ScreenName;
  imagesMetadata?: PostMetadata['images'];
};

/** The blocks of a post, in whichever format it holds them, with buttons and menus that reach the server. */
export function InteractiveMessages({postProps, postId, channelId, location, imagesMetadata}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const blocks = useMemo(() => translatePostProps(postProps, intl), [postProps, intl]);
  const format = getPostInteractiveIntegrationFormat(postProps);
  const postCookie = ensureString(postProps.qx_blocks_actions);

  const onAction = useLatestCallback(async ({actionId, selectedOption = '', query, cookie = ''}: BlockAction) => {
    // Only attachments have a cookie for each control. Other formats have one for the whole post.
    const sentCookie = format === 'attachment' ? cookie : postCookie;
    const isStillHere = noteStay();
    const result = await tellingFailure(
      postActionWithCookie(serverUrl, postId, actionId, sentCookie, selectedOption, query, format),
    );
    if (!('error' in result) && result.data.goto_location && isStillHere()) {
      await handleGotoLocation(serverUrl, intl, result.data.goto_location);
    }
    return result;
  });

  const setting = useMemo(() => {
    const inlineMarkdownActions = {qxBlocksActionCookie: postCookie, integrationFormat: format};
    return {postId, channelId, location, imagesMetadata, inlineMarkdownActions, onAction};
  }, [postId, channelId, location, imagesMetadata, postCookie, format, onAction]);

  return blocks?.length ? <BlockRenderer blocks={blocks} setting={setting} /> : null;
}
