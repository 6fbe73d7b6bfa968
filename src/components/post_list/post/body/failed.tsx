import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {deleteFailedPost} from '@/actions/remote/given_up_posts';
import {retryFailedPost} from '@/actions/remote/post_create';
import {copyTextAndClose} from '@/components/bottom_sheet/copy';
import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {useTheme} from '@/theme/provider';
import {isCopyProtected} from '@/utils/copy_protection';

/**
 * Marks a post that could not be sent, and offers to try again or to give up. Where the server refuses it for good, its
 * text can still be copied, which a phone allows nowhere else.
 */
export function Failed({post}: {post: PostModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const title = intl.formatMessage({id: 'mobile.post.failed_label', defaultMessage: 'Message not sent'});
  const closeAnd = (act: (serverUrl: string, post: PostModel) => Promise<unknown>) => () =>
    Promise.all([dismissBottomSheet(), act(serverUrl, post)]);

  const copyText = {
    text: intl.formatMessage({id: 'mobile.post_info.copy_text', defaultMessage: 'Copy Text'}),
    leftIcon: 'content-copy' as const,
    onPress: () => copyTextAndClose(post.message, SNACK_BAR_TYPE.MESSAGE_COPIED),
    testID: 'post.failed.copy_text',
  };
  const showChoices = () =>
    openMenuSheet({
      title,
      rows: [
        {
          text: intl.formatMessage({id: 'mobile.post.failed_retry', defaultMessage: 'Try Again'}),
          leftIcon: 'send-outline',
          onPress: closeAnd(retryFailedPost),
          testID: 'post.failed.retry',
        },
        ...(post.message && !isCopyProtected() ? [copyText] : []),
        {
          text: intl.formatMessage({id: 'mobile.post.failed_delete', defaultMessage: 'Delete Message'}),
          leftIcon: 'close-circle-outline',
          destructive: true,
          onPress: closeAnd(deleteFailedPost),
          testID: 'post.failed.delete',
        },
      ],
    });

  return (
    <TouchFeedback
      onPress={showChoices}
      hitSlop={8}
      style={styles.button}
      accessibilityLabel={title}
      testID='post.failed.button'
    >
      <VimbraIcon name='information-outline' size={26} color={theme.errorTextColor} />
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({button: {alignSelf: 'center', marginLeft: 10}});
