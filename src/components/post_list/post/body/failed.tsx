import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {removePost} from '@/actions/local/post';
import {retryFailedPost} from '@/actions/remote/post_create';
import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {useTheme} from '@/theme/provider';

/** Marks a post that could not be sent, and offers to try again or to give up. */
export function Failed({post}: {post: PostModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const title = intl.formatMessage({id: 'mobile.post.failed_label', defaultMessage: 'Message not sent'});
  const closeAnd = (act: (serverUrl: string, post: PostModel) => Promise<unknown>) => () =>
    Promise.all([dismissBottomSheet(), act(serverUrl, post)]);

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
        {
          text: intl.formatMessage({id: 'mobile.post.failed_delete', defaultMessage: 'Delete Message'}),
          leftIcon: 'close-circle-outline',
          destructive: true,
          onPress: closeAnd(removePost),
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
