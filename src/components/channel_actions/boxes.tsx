import {useIntl} from 'react-intl';
import type {StyleProp, ViewStyle} from 'react-native';
import {combineLatest, map, switchMap} from 'rxjs';

import type {ActionResult} from '@/actions/frame';
import {favorites, toggleFavoriteChannel} from '@/actions/remote/category';
import {channelNotifyProps, toggleMuteChannel} from '@/actions/remote/my_channel_settings';
import {OptionBox} from '@/components/menu/option_box';
import {SlideUpPanelItem} from '@/components/menu/slide_up_panel_item';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeIsChannelFavorited, observeIsChannelInManagedCategory} from '@/database/queries/category';
import {
  isMuted,
  observeChannel,
  observeChannelInfo,
  observeChannelSettings,
  observeTeamIdOfChannel,
} from '@/database/queries/channel';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {
  navigateToChannelInfoScreen,
  navigateToScreen,
  navigateToScreenWithBaseRoute,
} from '@/managers/navigation/navigate';
import {afterSheet} from '@/managers/navigation/sheet';
import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

/** The tiles stand in a channel's intro, in its sheet of quick actions and on its info screen. */
type ChannelBoxProps = {channelId: string; containerStyle?: StyleProp<ViewStyle>; testID?: string};

type InModal = {inModal?: boolean};

export function AddMembersBox({channelId, inModal = false, ...box}: ChannelBoxProps & InModal) {
  const intl = useIntl();
  const {database} = useServer();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const open = () =>
    navigateToChannelInfoScreen(Screens.CHANNEL_ADD_MEMBERS, {channelId, displayName: channel?.displayName, inModal});
  return (
    <OptionBox
      {...box}
      iconName='account-plus-outline'
      text={intl.formatMessage({id: 'intro.add_members', defaultMessage: 'Add members'})}
      onPress={() => startDetached(afterSheet(open), 'Adding members')}
    />
  );
}

export function FavoriteBox({channelId, showSnackBar, testID, ...box}: ChannelBoxProps & {showSnackBar?: boolean}) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const place = useObserved(() => observePlaceInSidebar(database, channelId), [database, channelId]);
  const isFavorite = favorites.useLatest(serverUrl, channelId, place?.isFavorited ?? false);
  const toggle = useToggle(() => toggleFavoriteChannel(serverUrl, channelId, {showSnackBar}));
  if (place?.isManaged) {
    return null;
  }
  return (
    <OptionBox
      {...box}
      iconName='star-outline'
      text={intl.formatMessage({id: 'channel_info.favorite', defaultMessage: 'Favorite'})}
      activeIconName='star'
      activeText={intl.formatMessage({id: 'channel_info.favorited', defaultMessage: 'Favorited'})}
      isActive={isFavorite}
      onPress={toggle}
      testID={`${testID}.${isFavorite ? 'unfavorite' : 'favorite'}.action`}
    />
  );
}

export function MutedBox({channelId, showSnackBar, testID, ...box}: ChannelBoxProps & {showSnackBar?: boolean}) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const settings = useObserved(() => observeChannelSettings(database, channelId), [database, channelId]);
  const isActive = isMuted({...settings?.notifyProps, ...channelNotifyProps.useLatest(serverUrl, channelId, {})});
  const toggle = useToggle(() => toggleMuteChannel(serverUrl, channelId, {showSnackBar}));
  return (
    <OptionBox
      {...box}
      iconName='bell-outline'
      text={intl.formatMessage({id: 'channel_info.muted', defaultMessage: 'Mute'})}
      activeIconName='bell-off-outline'
      activeText={intl.formatMessage({id: 'channel_info.is_muted', defaultMessage: 'Muted'})}
      isActive={isActive}
      onPress={toggle}
      testID={`${testID}.${isActive ? 'unmute' : 'mute'}.action`}
    />
  );
}

export function SetHeaderBox({channelId, inModal, ...box}: ChannelBoxProps & InModal) {
  const intl = useIntl();
  const {database} = useServer();
  const isHeaderSet = useObserved(
    () => observeChannelInfo(database, channelId).pipe(map((info) => Boolean(info?.header))),
    [database, channelId],
  );
  const open = () =>
    navigateToScreenWithBaseRoute(
      inModal ? `(modals)/${Screens.CHANNEL_INFO}` : '(modals)',
      Screens.CREATE_OR_EDIT_CHANNEL,
      {
        channelId,
        headerOnly: true,
        title: intl.formatMessage({id: 'screens.channel_edit_header', defaultMessage: 'Edit Channel Header'}),
      },
    );
  return (
    <OptionBox
      {...box}
      iconName='pencil-outline'
      text={
        isHeaderSet
          ? intl.formatMessage({id: 'channel_info.edit_header', defaultMessage: 'Edit Header'})
          : intl.formatMessage({id: 'channel_info.set_header', defaultMessage: 'Set Header'})
      }
      onPress={() => startDetached(afterSheet(open), 'Editing the header')}
    />
  );
}

/** With `showAsLabel` it is a row of a sheet instead of a tile. */
export function InfoBox({channelId, showAsLabel, ...box}: ChannelBoxProps & {showAsLabel?: boolean}) {
  const intl = useIntl();
  const title = intl.formatMessage({id: 'screens.channel_info', defaultMessage: 'Channel info'});
  const open = () => navigateToScreen(Screens.CHANNEL_INFO, {channelId, title});
  const onPress = () => startDetached(afterSheet(open), 'Opening the channel info');
  return showAsLabel ? (
    <SlideUpPanelItem
      leftIcon='information-outline'
      text={intl.formatMessage({id: 'channel_header.info', defaultMessage: 'View info'})}
      onPress={onPress}
      testID={box.testID}
    />
  ) : (
    <OptionBox
      {...box}
      iconName='information-outline'
      text={intl.formatMessage({id: 'intro.channel_info', defaultMessage: 'Info'})}
      onPress={onPress}
    />
  );
}

function useToggle(send: () => Promise<ActionResult>) {
  return usePreventDoubleTap(() => afterSheet(() => tellingFailure(send())));
}

/** A direct or group message has no team, and is listed in the sidebar of every team. */
function observePlaceInSidebar(database: Database, channelId: string) {
  return observeTeamIdOfChannel(database, channelId).pipe(
    switchMap((teamId) =>
      combineLatest({
        isFavorited: observeIsChannelFavorited(database, teamId, channelId),
        isManaged: observeIsChannelInManagedCategory(database, teamId, channelId),
      }),
    ),
  );
}
