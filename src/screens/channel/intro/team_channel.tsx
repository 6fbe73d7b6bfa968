import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {combineLatest, switchMap} from 'rxjs';

import {FormattedText} from '@/components/formatted_text';
import {ChannelIllustration} from '@/components/illustrations/channel';
import {useCreatorName} from '@/components/user/use_creator_name';
import {VimbraIcon} from '@/components/vimbra_icon';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeCanManageChannelMembers, observeCanManageChannelSettings} from '@/database/queries/role';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {IntroOptions, IntroText, IntroTitle} from './parts';

type Props = {channel: ChannelModel};

export function PublicOrPrivateChannel({channel}: Props) {
  const isOpen = channel.type === General.OPEN_CHANNEL;
  const {displayName} = channel;
  return (
    <>
      <ChannelIllustration badge={isOpen ? 'globe' : 'lock'} />
      <IntroTitle text={displayName} />
      <Origin channel={channel} isOpen={isOpen} />
      <IntroText>
        <FormattedText id='intro.welcome' defaultMessage='Welcome to {displayName} channel.' values={{displayName}} />{' '}
        {isOpen ? (
          <FormattedText
            id='intro.welcome.public'
            defaultMessage='Add some more team members to the channel or start a conversation below.'
          />
        ) : (
          <FormattedText
            id='intro.welcome.private'
            defaultMessage='Only invited members can see messages posted in this private channel.'
          />
        )}
      </IntroText>
      <PermittedOptions channelId={channel.id} />
    </>
  );
}

export function TownSquare({channel}: Props) {
  return (
    <>
      <ChannelIllustration />
      <IntroTitle text={channel.displayName} />
      <IntroText>
        <FormattedText
          id='intro.townsquare'
          defaultMessage='Welcome to {name}. Everyone automatically becomes a member of this channel when they join the team.'
          values={{name: channel.displayName}}
        />
      </IntroText>
      <PermittedOptions channelId={channel.id} />
    </>
  );
}

/** The channel's kind, and who created it when. */
function Origin({channel, isOpen}: Props & {isOpen: boolean}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const creator = useCreatorName(channel);
  const kind = isOpen
    ? intl.formatMessage({id: 'intro.public_channel', defaultMessage: 'Public Channel'})
    : intl.formatMessage({id: 'intro.private_channel', defaultMessage: 'Private Channel'});
  const date = intl.formatDate(channel.createAt, {year: 'numeric', month: 'long', day: 'numeric'});
  const created = intl.formatMessage(
    {id: 'intro.created_by', defaultMessage: 'created by {creator} on {date}.'},
    {creator, date},
  );
  return (
    <View style={styles.origin}>
      <VimbraIcon name={isOpen ? 'globe' : 'lock'} size={14.4} color={styles.originText.color} />
      <Text style={styles.originText}>{creator ? `${kind} ${created}` : kind}</Text>
    </View>
  );
}

function PermittedOptions({channelId}: {channelId: string}) {
  const {database} = useServer();
  const permitted = useObserved(
    () =>
      observeCurrentUser(database).pipe(
        switchMap((user) =>
          combineLatest({
            canAddMembers: observeCanManageChannelMembers(database, channelId, user),
            header: observeCanManageChannelSettings(database, channelId, user),
          }),
        ),
      ),
    [database, channelId],
  );
  return <IntroOptions channelId={channelId} {...permitted} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  origin: {flexDirection: 'row', alignItems: 'center', gap: 4, maxWidth: '100%', marginTop: 4},
  originText: {...typography('Body', 50), flexShrink: 1, color: dimmedColor(theme)},
}));
