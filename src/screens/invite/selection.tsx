import {useRef} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';

import {type Invitee, inviteeKey} from '@/actions/remote/invite';
import {searchProfiles} from '@/actions/remote/user';
import {SelectedChip} from '@/components/chips/selected_chip';
import {UserChip} from '@/components/chips/user_chip';
import {FloatingTextInput, type FloatingTextInputRef} from '@/components/floating_text_input';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {LoadFailed} from '@/components/states/load_failed';
import {Loading} from '@/components/states/loading';
import {UserItem} from '@/components/user/user_item';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {isEmail} from '@/utils/text';

import {TextItem} from './text_item';

const TYPING_PAUSE_MS = 200;

const messages = defineMessages({
  title: {id: 'invite.sendInvitationsTo', defaultMessage: 'Send invitations to…'},
  placeholder: {id: 'invite.searchPlaceholder', defaultMessage: 'Type a name or email address…'},
  invite: {id: 'invite.search.email_invite', defaultMessage: 'invite'},
  nobody: {id: 'invite.search.no_results', defaultMessage: 'No one found matching'},
});

type Props = {
  text: string;
  onChangeText: (text: string) => void;
  invitees: Invitee[];
  onChange: (invitees: Invitee[]) => void;
  offersEmails: boolean;
};

/** Finds people by name or address, and shows those who were picked. */
export function Selection({text, onChangeText, invitees, onChange, offersEmails}: Props) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const field = useRef<FloatingTextInputRef>(null);
  const term = text.trim();
  const {result: found = [], isLoading, hasFailed, retry} = useInviteeSearch(term, offersEmails);
  const findsNobody = term !== '' && !isLoading && !hasFailed && found.length === 0;

  function add(invitee: Invitee) {
    if (!invitees.map(inviteeKey).includes(inviteeKey(invitee))) {
      onChange([...invitees, invitee]);
    }
    onChangeText('');
    field.current?.focus();
  }
  const remove = (key: string) => onChange(invitees.filter((invitee) => inviteeKey(invitee) !== key));
  return (
    <>
      <Text role='heading' style={styles.title} testID='invite.search_bar_title'>
        {formatMessage(messages.title)}
      </Text>
      <FloatingTextInput
        ref={field}
        value={text}
        onChangeText={onChangeText}
        placeholder={formatMessage(messages.placeholder)}
        accessibilityLabel={formatMessage(messages.title)}
        autoFocus
        rawInput
        disableFullscreenUI
        returnKeyType='search'
        submitBehavior='submit'
        blurOnSubmit={false}
        onSubmitEditing={() => !isLoading && found.length === 1 && add(found[0])}
        endAdornment={term !== '' && isLoading && <Loading size='small' />}
        testID='invite.search_bar_input'
      />
      {(found.length > 0 || findsNobody) && (
        <ScrollView
          style={styles.results}
          contentContainerStyle={styles.rows}
          nestedScrollEnabled
          keyboardShouldPersistTaps='always'
          testID='invite.search_list'
        >
          {found.map((invitee) => (
            <Result key={inviteeKey(invitee)} invitee={invitee} onPress={add} />
          ))}
          {findsNobody && (
            <TextItem label={formatMessage(messages.nobody)} text={term} testID='invite.search_list_no_results' />
          )}
        </ScrollView>
      )}
      {hasFailed && <LoadFailed onRetry={retry} />}
      {invitees.length > 0 && (
        <View style={styles.chips} testID='invite.selected_items'>
          {invitees.map((invitee) => (
            <Chip key={inviteeKey(invitee)} invitee={invitee} onRemove={remove} />
          ))}
        </View>
      )}
    </>
  );
}

/** Offers to invite an e-mail address only if no account is found by it. */
function useInviteeSearch(term: string, offersEmails: boolean) {
  const serverUrl = useServerUrl();
  return useDelayedSearch({
    term: term || undefined,
    waitMs: TYPING_PAUSE_MS,
    async search(text): Promise<Invitee[] | undefined> {
      const result = await searchProfiles(serverUrl, text.toLowerCase(), {});
      const users = 'error' in result ? undefined : result.data;
      return !users?.length && offersEmails && isEmail(text) ? [text] : users;
    },
  });
}

function Result({invitee, onPress}: {invitee: Invitee; onPress: (invitee: Invitee) => void}) {
  const {formatMessage} = useIntl();
  if (typeof invitee !== 'string') {
    return <UserItem user={invitee} onUserPress={onPress} showBadges testID='invite.search_list_user_item' />;
  }
  return (
    <TouchFeedback litOnHover onPress={() => onPress(invitee)} testID={`invite.search_list_item.${invitee}`}>
      <TextItem
        icon='email-plus-outline'
        label={formatMessage(messages.invite)}
        text={invitee}
        testID='invite.search_list_text_item'
      />
    </TouchFeedback>
  );
}

function Chip({invitee, onRemove}: {invitee: Invitee; onRemove: (key: string) => void}) {
  return typeof invitee === 'string' ? (
    <SelectedChip
      id={inviteeKey(invitee)}
      text={invitee}
      onRemove={onRemove}
      testID={`invite.selected_item.${invitee}`}
    />
  ) : (
    <UserChip user={invitee} action={{icon: 'remove', onPress: onRemove}} testID='invite.selected_item' />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  title: {...typography('Heading', 400, 'SemiBold'), color: theme.centerChannelColor},
  results: {
    flexGrow: 0,
    maxHeight: 230,
    marginTop: -12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  rows: {paddingHorizontal: 12, paddingVertical: 4},
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
}));
