import {View} from 'react-native';

import {DraftInputHeader} from '@/components/composer/labels/header';
import {useTextToSend} from '@/components/composer/mentions/use_text_to_send';
import {Files} from '@/components/files';
import {Markdown} from '@/components/markdown';
import {usePostConfig} from '@/components/post_list/post_config';
import {ShowMore} from '@/components/show_more';
import {PostTypes} from '@/constants/post';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeBoRConfig} from '@/database/queries/post_settings';
import {useServer} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

import {isScheduledPostModel, type Unsent} from './unsent';

/** The message as it will look. It takes no presses itself: they go to the row. */
export function DraftAndScheduledPostContainer({post}: {post: Unsent}) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const config = usePostConfig();
  const borConfig = useObserved(() => observeBoRConfig(database), [database]);
  const [layoutWidth, measure] = useMeasuredSize('width');
  const {text: textOfDraft} = useTextToSend(post.message, post.metadata);
  const {priority, images} = post.metadata ?? {};
  const shared = {postId: post.id, location: Screens.GLOBAL_DRAFTS, layoutWidth};
  return (
    <View onLayout={measure} style={styles.content}>
      <DraftInputHeader
        postPriority={config.isPostPriorityEnabled && priority?.priority ? priority : undefined}
        postBoRConfig={post.type === PostTypes.BURN_ON_READ && borConfig ? {...borConfig, enabled: true} : undefined}
        inset={0}
      />
      <ShowMore windowShare={0.5} style={styles.message}>
        <Markdown
          {...shared}
          value={isScheduledPostModel(post) ? post.message : textOfDraft}
          channelId={post.channelId}
          imagesMetadata={images}
          baseTextStyle={styles.text}
        />
      </ShowMore>
      {post.files.length > 0 && <Files {...shared} filesInfo={post.files} rules={config} />}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  content: {pointerEvents: 'none'},
  message: {paddingTop: 8},
  text: {...typography('Body', 200), color: theme.centerChannelColor},
}));
