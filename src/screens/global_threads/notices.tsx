import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {SearchHint, ThreadsIllustration} from '@/components/illustrations/threads';
import {EmptyView} from '@/components/states/empty_view';
import {Loading} from '@/components/states/loading';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const noThreads = defineMessages({
  title: {id: 'global_threads.emptyThreads.title', defaultMessage: 'No followed threads yet'},
  text: {
    id: 'global_threads.emptyThreads.message',
    defaultMessage:
      'Any threads you are mentioned in or have participated in will show here along with any threads you have followed.',
  },
});

const noUnreads = defineMessages({
  title: {id: 'global_threads.emptyUnreads.title', defaultMessage: 'No unread threads'},
  text: {id: 'global_threads.emptyUnreads.message', defaultMessage: "Looks like you're all caught up."},
});

export function EmptyState({isUnreads}: {isUnreads: boolean}) {
  const {formatMessage} = useIntl();
  const {title, text} = isUnreads ? noUnreads : noThreads;
  return <EmptyView drawing={<ThreadsIllustration />} title={formatMessage(title)} text={formatMessage(text)} />;
}

/**
 * What stands below the threads: a sign of loading, or of the end. Keeps its height while loading: a list that changes
 * its length reports its end again, and would retry without pause.
 */
export function ListFooter({isLoading, isAtEnd}: {isLoading: boolean; isAtEnd: boolean}) {
  const styles = getStyles(useTheme());
  return <View style={styles.footer}>{isAtEnd ? <EndOfList /> : isLoading && <Loading />}</View>;
}

function EndOfList() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.end}>
      <SearchHint />
      <View style={styles.texts}>
        <FormattedText
          id='threads.end_of_list.title'
          defaultMessage="That's the end of the list!"
          style={styles.title}
        />
        <FormattedText
          id='threads.end_of_list.subtitle'
          defaultMessage="If you're looking for older conversations, try searching instead"
          style={styles.subtitle}
        />
      </View>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  footer: {minHeight: 112, justifyContent: 'center', paddingHorizontal: 26, paddingVertical: 16},
  end: {flexDirection: 'row', alignItems: 'center', gap: 16},
  texts: {flex: 1, gap: 4},
  title: {...typography('Heading', 300), color: theme.centerChannelColor},
  subtitle: {...typography('Body', 100), color: dimmedColor(theme)},
}));
