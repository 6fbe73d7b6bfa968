import {useEffect, useRef} from 'react';
import {useIntl} from 'react-intl';

import type {BottomSheetRef} from '@/components/bottom_sheet/bottom_sheet';
import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {MenuDivider} from '@/components/menu/menu_divider';
import {SlideUpPanelItem, type SlideUpPanelItemProps} from '@/components/menu/slide_up_panel_item';
import {OnServer} from '@/components/providers/on_server';
import {UserProfileTitle} from '@/components/user/profile_title';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {startDetached} from '@/utils/detached';
import {displayUsername} from '@/utils/user';

import {useCurrentCallView} from '../current_call_view';
import {hostLowerHand, hostMake, hostMuteSession, hostStopScreenshare, removeFromCall} from '../host';
import {useHostMenus} from '../host_menus';

/** What a host can do to one participant. The sheet closes when the participant leaves. */
export function HostControls({sessionId}: PropsOf<typeof Screens.CALL_HOST_CONTROLS>) {
  const intl = useIntl();
  const {formatMessage, locale} = intl;
  const sheet = useRef<BottomSheetRef>(null);
  const {openProfile} = useHostMenus();
  const {call, sessions} = useCurrentCallView() ?? {};
  const session = sessions?.[sessionId];
  const hasLeft = !session;
  useEffect(() => {
    if (hasLeft) {
      sheet.current?.close();
    }
  }, [hasLeft]);

  const rows: SlideUpPanelItemProps[] = [];
  if (call && session) {
    if (!session.muted) {
      rows.push({
        leftIcon: 'microphone-off',
        text: formatMessage({id: 'mobile.calls_mute_participant', defaultMessage: 'Mute participant'}),
        onPress: () => giveOrder(hostMuteSession(call, sessionId)),
      });
    }
    if (session.raisedHand > 0) {
      rows.push({
        leftIcon: 'hand-right-outline-off',
        text: formatMessage({id: 'mobile.calls_lower_hand', defaultMessage: 'Lower hand'}),
        onPress: () => giveOrder(hostLowerHand(call, sessionId)),
      });
    }
    if (call.screenOn === sessionId) {
      rows.push({
        leftIcon: 'monitor-off',
        text: formatMessage({id: 'mobile.calls_stop_screenshare', defaultMessage: 'Stop screen share'}),
        onPress: () => giveOrder(hostStopScreenshare(call, sessionId)),
      });
    }
    rows.push(
      {
        leftIcon: 'monitor-account',
        text: formatMessage({id: 'mobile.calls_make_host', defaultMessage: 'Make host'}),
        onPress: () => giveOrder(hostMake(call, session.userId)),
      },
      {
        leftIcon: 'account-outline',
        text: formatMessage({id: 'mobile.calls_view_profile', defaultMessage: 'View profile'}),
        onPress: () => afterSheet(() => openProfile(session)),
      },
    );
  }

  return (
    <FittedSheet ref={sheet} screen={Screens.CALL_HOST_CONTROLS} testID='call_host_controls'>
      {call && session?.userModel && (
        <OnServer serverUrl={call.serverUrl}>
          <Title user={session.userModel} />
        </OnServer>
      )}
      {rows.map((row) => (
        <SlideUpPanelItem key={row.text} {...row} />
      ))}
      {call && session && (
        <>
          <MenuDivider />
          <SlideUpPanelItem
            leftIcon='minus-circle-outline'
            text={formatMessage({id: 'mobile.calls_remove_participant', defaultMessage: 'Remove from call'})}
            destructive
            onPress={() => removeFromCall(call, sessionId, displayUsername(session.userModel, locale), intl)}
          />
        </>
      )}
    </FittedSheet>
  );
}

/** Closes the sheet without waiting for the server. The change then shows in the call. */
function giveOrder(order: Promise<unknown>) {
  startDetached(order, 'Steering a call');
  return dismissBottomSheet();
}

function Title({user}: {user: UserModel}) {
  const {database} = useServer();
  const hideGuestTags = useObserved(() => observeConfigBooleanValue(database, 'HideGuestTags'), [database]) ?? false;
  return <UserProfileTitle user={user} hideGuestTags={hideGuestTags} />;
}
