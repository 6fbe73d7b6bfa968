import {useIntl} from 'react-intl';
import {switchMap} from 'rxjs';

import {MentionBadge} from '@/components/channel_row/mention_badge';
import {spokenName} from '@/components/channel_row/spoken_name';
import {useObserved} from '@/database/hooks';
import {observeThreadsPushBadge} from '@/database/queries/push_badge';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';

import {ShortcutRow} from './shortcut_row';

type Props = {isActive?: boolean; onCenterBg?: boolean; onPress?: () => unknown};

export function ThreadsButton({isActive, onCenterBg, onPress}: Props) {
  const intl = useIntl();
  const {database} = useServer();
  const {unreads = false, mentions = 0} =
    useObserved(
      () => observeCurrentTeamId(database).pipe(switchMap((teamId) => observeThreadsPushBadge(database, teamId, true))),
      [database],
    ) ?? {};
  const label = intl.formatMessage({id: 'threads', defaultMessage: 'Threads'});
  return (
    <ShortcutRow
      icon='message-text-outline'
      label={label}
      accessibilityLabel={spokenName(intl, label, unreads, mentions)}
      onPress={onPress}
      isActive={isActive}
      isUnread={unreads}
      isOnCenterBg={onCenterBg}
      testID='channel_list.threads.button'
    >
      <MentionBadge count={mentions} isOnCenterBg={onCenterBg} />
    </ShortcutRow>
  );
}
