import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import Animated from 'react-native-reanimated';

import {useComposerRoom} from '@/components/post_list/use_composer_room';
import {EmptyView} from '@/components/states/empty_view';
import {LoadingView} from '@/components/states/loading';

import {AgentsIllustration} from './illustrations';

type Props = {isLoading?: boolean; error?: string; onRetry: () => void};

/** Replaces the list of messages while there are none. */
export function ChatIntroduction({isLoading, error, onRetry}: Props) {
  const intl = useIntl();
  if (isLoading) {
    return <LoadingView />;
  }
  const retry = {text: intl.formatMessage({id: 'loading_error.retry', defaultMessage: 'Retry'}), onPress: onRetry};
  return (
    <EmptyView
      drawing={<AgentsIllustration />}
      title={intl.formatMessage({id: 'agents.chat.intro_title', defaultMessage: 'Ask Agents anything'})}
      text={
        error ?? intl.formatMessage({id: 'agents.chat.intro_description', defaultMessage: 'Agents are here to help.'})
      }
      button={error === undefined ? undefined : retry}
    />
  );
}

/** Keeps its children clear of the composer, which lies over the list's area, and follows the keyboard with it. */
export function AboveComposer({children}: {children: ReactNode}) {
  const {containerStyle, spacerStyle} = useComposerRoom();
  return (
    <Animated.View style={[styles.area, containerStyle]}>
      {children}
      <Animated.View style={spacerStyle} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({area: {flex: 1}});
