import {LinearGradient} from 'expo-linear-gradient';
import {type ReactNode, useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, useWindowDimensions, View} from 'react-native';

import {recheckPost} from '@/actions/remote/post';
import {fetchUsersByIds} from '@/actions/remote/user';
import {FormattedTime} from '@/components/dates/formatted_time';
import {Files} from '@/components/files';
import {Markdown} from '@/components/markdown';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {useUserLocale} from '@/components/providers/user_locale_provider';
import {TranslateIcon} from '@/components/translate_icon';
import type {ScreenName} from '@/constants/screens';
import {TABLET_SIDEBAR_WIDTH} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {showPermalink} from '@/managers/navigation/permalink';
import {CLIPPED} from '@/platform/clipping';
import {useIsTablet} from '@/platform/device';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {isRefusal} from '@/utils/errors';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';
import {safeArrayCast} from '@/utils/json';
import {getPostTranslatedMessage, getPostTranslation, postUserDisplayName} from '@/utils/post';
import {shortenText} from '@/utils/text';

import {PostPicture} from '../post/avatar';
import {usePostConfig} from '../post_config';
import {embedsOf} from './embeds';
import {ExternalLinkPreview} from './link_preview';
import {observeQuoted, type Quote, readQuote} from './quote';

const MAX_MESSAGE_LENGTH = 150;
const MIN_TABLET_WIDTH = 340;

/**
 * A card that quotes a linked post, unless that is deleted. The server is asked about posts that are not stored here, or
 * were edited without an event that reached their quotes.
 */
export function PermalinkPreview({embedData, location}: {embedData: unknown; location: ScreenName}) {
  const {serverUrl, database} = useServer();
  const quote = readQuote(embedData);
  const {postId = '', userId = '', channelId = '', createAt = 0, editAt = 0} = quote ?? {};
  const known = useObservedAll(
    () => observeQuoted(database, {postId, userId, channelId}),
    [database, postId, userId, channelId],
  );

  const [isGone, setIsGone] = useState(false);
  const isOutdated = Boolean(known?.post && known.post.editAt > editAt);
  const isInDoubt = Boolean(postId && known?.isEnabled && (!known.post || isOutdated));
  useEffect(() => {
    if (isInDoubt) {
      const fetching = recheckPost(serverUrl, postId, createAt);
      startDetached(
        fetching.then((result) => setIsGone('error' in result && isRefusal(result.error))),
        'Fetching a quoted message',
      );
    }
  }, [serverUrl, postId, createAt, isInDoubt]);

  const lacksAuthor = Boolean(userId && known?.isEnabled && !known.author);
  useEffect(() => {
    if (lacksAuthor) {
      startDetached(fetchUsersByIds(serverUrl, [userId]), 'Fetching a quoted author');
    }
  }, [serverUrl, userId, lacksAuthor]);

  return quote && known?.isEnabled && !isOutdated && !(known.post ? known.post.deleteAt : isGone) ? (
    <QuoteCard {...known} quote={quote} location={location} />
  ) : null;
}

type CardProps = {quote: Quote; author?: UserModel; isTranslated: boolean; location: ScreenName};

function QuoteCard({quote, author, isTranslated, location}: CardProps) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const locale = useUserLocale();
  const {viewer, isMilitaryTime, enablePostUsernameOverride} = usePostConfig();
  const {width, height} = useWindowDimensions();
  const tabletWidth = Math.max(MIN_TABLET_WIDTH, Math.min(width, height) - TABLET_SIDEBAR_WIDTH - 40);
  const cardStyle = usePressableOpacityStyle([styles.card, useIsTablet() && {maxWidth: tabletWidth}]);
  const open = () => showPermalink(serverUrl, quote.teamName, quote.postId);

  const authorName = postUserDisplayName(quote, author, enablePostUsernameOverride, locale);
  const translation = isTranslated && !quote.type ? getPostTranslation(quote, locale) : undefined;
  const message = getPostTranslatedMessage(quote.message, translation);

  return (
    <PressArea role='group' onPress={() => open()} style={cardStyle} testID='permalink-preview-container'>
      <Fading maxHeight={Math.round(height / 2)}>
        <View style={styles.header}>
          <PostPicture postId={quote.postId} props={quote.props} author={author} showStatus={false} />
          <Text numberOfLines={1} style={styles.author}>
            {authorName}
          </Text>
          <FormattedTime
            value={quote.createAt}
            timezone={viewer.timezone}
            isMilitaryTime={isMilitaryTime}
            style={styles.detail}
          />
          <TranslateIcon translationState={translation?.state} />
        </View>
        <View>
          <Markdown
            value={shortenText(message.trim(), MAX_MESSAGE_LENGTH)}
            baseTextStyle={styles.message}
            channelId={quote.channelId}
            location={location}
            mentionKeys={viewer.mentionKeys}
            isEdited={quote.editAt > 0}
            isUnsafeLinksPost={Boolean(quote.props.unsafe_links)}
          />
        </View>
        <ExternalLinkPreview embeds={embedsOf(quote.metadata)} />
        <PermalinkFiles quote={quote} />
      </Fading>
      <Text style={styles.detail}>
        {intl.formatMessage({
          id: 'mobile.permalink_preview.originally_posted',
          defaultMessage: 'Originally posted in ',
        })}
        <Text style={styles.channel}>~{quote.isDirect ? authorName : quote.channelName}</Text>
      </Text>
    </PressArea>
  );
}

function Fading({maxHeight, children}: {maxHeight: number; children: ReactNode}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const [height = 0, measure] = useMeasuredSize('height');
  return (
    <View style={[CLIPPED, {maxHeight}]}>
      <View style={styles.content} onLayout={measure}>
        {children}
      </View>
      {height > maxHeight && (
        <LinearGradient colors={[changeOpacity(theme.centerChannelBg, 0), theme.centerChannelBg]} style={styles.fade} />
      )}
    </View>
  );
}

function PermalinkFiles({quote}: {quote: Quote}) {
  const [width, measure] = useMeasuredSize('width');
  const rules = usePostConfig();
  const files = safeArrayCast(quote.metadata.files);
  return files.length > 0 ? (
    <View onLayout={measure} testID='permalink-files-container'>
      <Files
        postId={quote.postId}
        postProps={quote.props}
        filesInfo={files}
        rules={rules}
        layoutWidth={width}
        location='permalink_preview'
        isPermalinkPreview
      />
    </View>
  ) : null;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    gap: 8,
    padding: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 2px 3px rgba(0,0,0,0.08)',
  },
  content: {gap: 8},
  header: {flexDirection: 'row', alignItems: 'center', gap: 8},
  author: {...typography('Body', 100, 'SemiBold'), flexShrink: 1, marginLeft: 4, color: theme.centerChannelColor},
  message: {...typography('Body', 100), color: theme.centerChannelColor},
  detail: {...typography('Body', 75), color: dimmedColor(theme)},
  channel: {...typography('Body', 75, 'SemiBold'), color: theme.linkColor},
  fade: {position: 'absolute', left: 0, right: 0, bottom: 0, height: 60, pointerEvents: 'none'},
}));
