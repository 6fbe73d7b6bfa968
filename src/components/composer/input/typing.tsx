import {useRef, useState} from 'react';
import {type IntlShape, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {type AppEvents, Events} from '@/constants/events';
import {useServerUrl} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

import {StatusIndicator} from './status_indicator';

type Props = {channelId: string; rootId: string};
type Typist = AppEvents['USER_TYPING'][0];

/** Bridges the gap between the end of one notice and the typist's next one. */
const LINGER_MS = 500;
const MAX_NAMES = 3;

/** Names who is typing in the composer's channel or thread. */
export function Typing(props: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const names = useTypists(props).map(({username}) => username);
  return (
    <StatusIndicator visible={names.length > 0}>
      {names.length > 0 && (
        <Text numberOfLines={1} style={styles.text} testID='post_draft.typing'>
          {sentenceOf(intl, names.slice(0, MAX_NAMES))}
        </Text>
      )}
    </StatusIndicator>
  );
}

function useTypists({channelId, rootId}: Props): Typist[] {
  const typists = useRef<Typist[]>([]);
  const [shown, setShown] = useState<Typist[]>([]);
  const timer = useLatestTimer();
  const serverUrl = useServerUrl();
  const isHere = (event: Omit<Typist, 'username'>) =>
    event.serverUrl === serverUrl && event.channelId === channelId && (event.rootId ?? '') === rootId;

  function change(list: Typist[]) {
    typists.current = list;
    if (list.length > 0) {
      timer.cancel();
      setShown(list);
    } else {
      timer.start(LINGER_MS, () => setShown(list));
    }
  }

  useAppEvent(Events.USER_TYPING, (start) => {
    if (isHere(start)) {
      change([...typists.current.filter(({userId}) => userId !== start.userId), start]);
    }
  });

  // A stop with a username ends only the notice with the same time. One without it means that the user has posted.
  useAppEvent(Events.USER_STOP_TYPING, (stop) => {
    const isEnded = ({userId, now}: Typist) => userId === stop.userId && (!stop.username || now === stop.now);
    if (isHere(stop) && typists.current.some(isEnded)) {
      change(typists.current.filter((typist) => !isEnded(typist)));
    }
  });

  return shown;
}

function sentenceOf(intl: IntlShape, names: string[]): string {
  if (names.length === 1) {
    return intl.formatMessage({id: 'msg_typing.isTyping', defaultMessage: '{user} is typing...'}, {user: names[0]});
  }
  return intl.formatMessage(
    {id: 'msg_typing.areTyping', defaultMessage: '{users} and {last} are typing...'},
    {users: names.slice(0, -1).join(', '), last: names.at(-1)},
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  text: {...typography('Body', 75), paddingHorizontal: 13, color: dimmedColor(theme)},
}));
