import {defineMessage} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import {of} from 'rxjs';

import {UserChip} from '@/components/chips/user_chip';
import {useFriendlyDate} from '@/components/dates/friendly_date';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {UserAvatarsStack} from '@/components/user/user_avatars_stack';
import {Screens} from '@/constants/screens';
import {useObserved, useRecord} from '@/database/hooks';
import {Model} from '@/database/records/model';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {type AnyRun, runFields} from '../../fields';
import {goToTactoraRun} from '../../navigation';
import {useRunPeople} from '../../people';
import {ProgressBar} from '../../progress_bar';
import {observeTactoraRunProgress} from '../../queries';
import {getProgressFromRun, isRunFinished} from '../../status';

const PARTICIPANTS = defineMessage({id: 'tactora.participants', defaultMessage: 'Participants'});

type Props = {run: AnyRun; location: typeof Screens.PARTICIPANT_TACTORAS | typeof Screens.TACTORAS_RUNS};

export function RunCard({run, location}: Props) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  useRecord(run);
  const {id, name, channelId, updateAt} = runFields(run);
  const {owner, participants} = useRunPeople(run);
  const progress = useObserved(
    () => (run instanceof Model ? observeTactoraRunProgress(database, run.id) : of(getProgressFromRun(run))),
    [database, run],
  );
  const date = useFriendlyDate(updateAt);
  const open = () => goToTactoraRun(id);
  const showProfile = (userId: string) => openUserProfile({userId, channelId, location});
  return (
    <View style={styles.card}>
      {/* This lies under the row of people, who can be pressed themselves. */}
      <TouchFeedback
        type='native'
        onPress={open}
        style={styles.press}
        accessibilityLabel={name}
        testID={`runs.card.${id}`}
      />
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <View style={styles.people}>
        {owner && <UserChip user={owner} onPress={showProfile} />}
        {participants.length > 0 && (
          <UserAvatarsStack
            users={participants}
            bottomSheetTitle={PARTICIPANTS}
            channelId={channelId}
            location={location}
          />
        )}
      </View>
      <FormattedText
        id='tactora.last_updated'
        defaultMessage='Last update {date}'
        values={{date}}
        numberOfLines={1}
        style={styles.date}
      />
      <ProgressBar progress={progress ?? 0} isActive={!isRunFinished(run)} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    minHeight: 120,
    gap: 8,
    padding: 16,
    borderWidth: 1,
    borderRadius: 4,
    overflow: 'hidden',
    borderColor: changeOpacity(theme.centerChannelColor, 0.12),
    backgroundColor: theme.centerChannelBg,
  },
  press: StyleSheet.absoluteFill,
  name: {...typography('Heading', 200), color: theme.centerChannelColor, pointerEvents: 'none'},
  people: {minHeight: 24, flexDirection: 'row', alignItems: 'center', gap: 12, pointerEvents: 'box-none'},
  date: {...typography('Body', 75), color: dimmedColor(theme), pointerEvents: 'none'},
}));
