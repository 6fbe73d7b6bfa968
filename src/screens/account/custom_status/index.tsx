import {useState} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {ownCustomStatus, removeRecentCustomStatus} from '@/actions/remote/custom_status';
import {CustomStatusDurationEnum, SET_CUSTOM_STATUS_FAILURE} from '@/constants/custom_status';
import {useObservedAll} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeIsCustomStatusExpirySupported} from '@/database/queries/config';
import {observeRecentCustomStatus} from '@/database/queries/system';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {announce} from '@/platform/announcer';
import {events} from '@/platform/events';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {inZone} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import type {UserCustomStatus} from '@/types/user';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {serverNow} from '@/utils/server_time';
import {getUserTimezone} from '@/utils/timezone';
import {getActiveCustomStatus} from '@/utils/user';

import {EditorFrame, type EditorProps, useCloseEditor} from '../editor';
import {openClearAfter} from './clear_after';
import {contentOf, draftOf, emojiOf, type StatusDraft} from './draft';
import {ClearAfter, CustomStatusInput} from './input';
import {statusMessages} from './messages';
import {saveCustomStatus} from './save';
import {getPageStyles} from './styles';
import {CustomStatusSuggestions} from './suggestions';

/** The screen closes after a failed save too. What was typed waits here for its next opening. */
const unsavedDrafts = new WeakMap<Database, StatusDraft>();

export function CustomStatus({isTablet}: EditorProps) {
  const {database} = useServer();
  const stored = useObservedAll(
    () => ({
      user: observeCurrentUser(database),
      recents: observeRecentCustomStatus(database),
      isExpirySupported: observeIsCustomStatusExpirySupported(database),
    }),
    [database],
  );
  return stored?.user ? <StatusEditor {...stored} user={stored.user} isTablet={isTablet} /> : null;
}

type Props = EditorProps & {user: UserModel; recents: UserCustomStatus[]; isExpirySupported: boolean};

function StatusEditor({user, recents, isExpirySupported, isTablet = false}: Props) {
  const intl = useIntl();
  const page = getPageStyles(useTheme());
  const {serverUrl, database} = useServer();
  const close = useCloseEditor(isTablet);
  const [draft, setDraft] = useState(() => {
    const now = serverNow(serverUrl);
    const status = ownCustomStatus.latest(serverUrl, '', getActiveCustomStatus(user, now));
    return unsavedDrafts.get(database) ?? draftOf(status, inZone(now, getUserTimezone(user)));
  });
  useDidMount(() => {
    unsavedDrafts.delete(database);
  });

  const change = (changes: Partial<StatusDraft>) => setDraft((before) => ({...before, ...changes}));
  const askForEnd = (initialDuration: string) => openClearAfter({initialDuration}, isTablet, change);

  function choose(status: UserCustomStatus) {
    change(contentOf(status));
    const chosen = {id: 'custom_status.suggestions.chosen', defaultMessage: 'Chosen: {status}'};
    announce(intl.formatMessage(chosen, {status: status.text || status.emoji}));
    if (status.duration === CustomStatusDurationEnum.DATE_AND_TIME) {
      askForEnd(status.duration);
    }
  }

  const [save, isSaving] = useOneAtATime(async () => {
    if ('error' in (await saveCustomStatus(draft, {serverUrl, user, isExpirySupported, locale: intl.locale}))) {
      unsavedDrafts.set(database, draft);
      events.emit(SET_CUSTOM_STATUS_FAILURE);
    }
    await close();
  });

  return (
    <EditorFrame
      isTablet={isTablet}
      title={statusMessages.title}
      action={statusMessages.done}
      onPress={save}
      enabled={!isSaving}
      isBusy={isSaving}
      testID='custom_status'
    >
      <KeyboardAwareScrollView
        bounces={false}
        keyboardShouldPersistTaps='always'
        style={page.page}
        contentContainerStyle={page.content}
      >
        <View style={[page.block, page.fieldFrame]}>
          <CustomStatusInput draft={draft} onChange={change} />
          {isExpirySupported && Boolean(emojiOf(draft)) && (
            <>
              <View style={page.dividerAfterEmoji} />
              <ClearAfter draft={draft} onPress={() => askForEnd(draft.duration)} />
            </>
          )}
        </View>
        <CustomStatusSuggestions
          recents={recents}
          isExpirySupported={isExpirySupported}
          onChoose={choose}
          onRemove={(status) => startDetached(removeRecentCustomStatus(serverUrl, status), 'Removing a recent status')}
        />
      </KeyboardAwareScrollView>
    </EditorFrame>
  );
}
