import {useIntl} from 'react-intl';

import {removePost} from '@/actions/local/post';
import {revealBoRPost} from '@/actions/remote/burn_on_read';
import {Button} from '@/components/button';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {showBoRPostErrorSnackbar} from '@/managers/snack_bar';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {getErrorMessage, getServerError} from '@/utils/errors';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

/** After one of these errors the post can never be revealed. */
const BOR_ERROR_CODES = [
  'app.reveal_post.read_receipt_expired.error',
  'app.reveal_post.post_expired.app_error',
  'app.post.get.app_error',
];

export function UnrevealedBurnOnReadPost({post}: {post: PostModel}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();

  const [reveal] = useOneAtATime(async () => {
    const result = await revealBoRPost(serverUrl, post.id);
    if ('error' in result) {
      showBoRPostErrorSnackbar(getErrorMessage(result.error, intl));
      if (BOR_ERROR_CODES.includes(getServerError(result.error) ?? '')) {
        await removePost(serverUrl, post);
      }
    }
  });

  return (
    <Button
      text={intl.formatMessage({id: 'mobile.burn_on_read.placeholder', defaultMessage: 'View message'})}
      iconName='eye-outline'
      onPress={() => reveal()}
      backgroundStyle={styles.button}
      textStyle={styles.text}
      testID='post.reveal.button'
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {
    minHeight: 56,
    marginTop: 4,
    marginBottom: 8,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  text: {color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
