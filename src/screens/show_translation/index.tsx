import {useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Tag} from '@/components/labels/tag';
import {ROW_PADDING} from '@/components/post_list/post/frame';
import {Post, type PostProps} from '@/components/post_list/post/post';
import {PostConfigProvider} from '@/components/post_list/post_config';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observePost} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {languageName} from '@/platform/locale';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {getPostTranslation} from '@/utils/post';

const UNKNOWN = 'unknown';

/** A post as it was written, above its translation. */
export function ShowTranslation({postId}: {postId: string}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const {post, isCRTEnabled} =
    useObservedAll(
      () => ({post: observePost(database, postId), isCRTEnabled: observeIsCRTEnabled(database)}),
      [database, postId],
    ) ?? {};

  if (!post) {
    return null;
  }
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='show_translation.screen'>
      <PostConfigProvider>
        <ScrollView contentContainerStyle={styles.versions}>
          <Version
            post={post}
            isCRTEnabled={isCRTEnabled}
            language={getPostTranslation(post, intl.locale)?.source_lang || UNKNOWN}
            isOriginal
          />
          <Version post={post} isCRTEnabled={isCRTEnabled} language={intl.locale} />
        </ScrollView>
      </PostConfigProvider>
    </SafeAreaView>
  );
}

type VersionProps = Pick<PostProps, 'post' | 'isCRTEnabled'> & {language: string; isOriginal?: boolean};

function Version({language, isOriginal, ...row}: VersionProps) {
  const {formatMessage, locale} = useIntl();
  const styles = getStyles(useTheme());
  const name =
    language === UNKNOWN
      ? formatMessage({id: 'mobile.translation.unknown_language', defaultMessage: 'Unknown'})
      : (languageName(language, locale) ?? language);
  const badge = isOriginal
    ? formatMessage({id: 'mobile.translation.original_badge', defaultMessage: 'ORIGINAL'})
    : formatMessage({id: 'mobile.translation.auto_translated_badge', defaultMessage: 'AUTO-TRANSLATED'});
  return (
    <View style={[styles.version, isOriginal && styles.original]}>
      <View style={styles.header}>
        <Text role='heading' aria-level={2} style={styles.language}>
          {name.toLocaleUpperCase(locale)}
        </Text>
        <Tag message={badge} type={isOriginal ? 'info' : 'general'} size='s' />
      </View>
      <Post
        {...row}
        location={Screens.SHOW_TRANSLATION}
        isChannelAutotranslated={!isOriginal}
        highlightPinnedOrSaved={false}
        showAddReaction={false}
        skipPinnedHeader
        testID={`show_translation.${isOriginal ? 'original' : 'translated'}`}
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, backgroundColor: theme.centerChannelBg},
  versions: {gap: 8, padding: 8},
  version: {paddingVertical: 12, borderRadius: 4},
  original: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.04)},
  header: {flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: ROW_PADDING},
  language: {...typography('Body', 75, 'SemiBold'), color: dimmedColor(theme)},
}));
