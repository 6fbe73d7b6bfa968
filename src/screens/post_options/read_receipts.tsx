import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeChannelInfo} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {metadataOf} from '@/utils/post';

/** Tells the author of a burn-on-read post how many have revealed it. */
export function BORReadReceipts({post}: {post: PostModel}) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const info = useObserved(() => observeChannelInfo(database, post.channelId), [database, post.channelId]);
  return (
    <View style={styles.block} testID='bor_read_receipts'>
      <FormattedText
        id='mobile.burn_on_read.read_receipt.title'
        defaultMessage='Burn-on-read message'
        style={styles.title}
      />
      <FormattedText
        id='mobile.burn_on_read.read_receipt.text'
        defaultMessage='Read by {readReceipts} of {totalReceipts} recipients'
        values={{
          readReceipts: metadataOf(post).recipients?.length ?? 0,
          totalReceipts: Math.max(0, (info?.memberCount ?? 0) - 1),
        }}
        style={styles.text}
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  block: {
    height: 46,
    marginBottom: 8,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  title: {...typography('Body', 50, 'SemiBold'), color: dimmedColor(theme)},
  text: {...typography(), color: theme.centerChannelColor},
}));
