import {defineMessages, useIntl} from 'react-intl';

import {ownPresence, setStatus} from '@/actions/remote/status';
import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {OptionItem} from '@/components/option_item';
import {presenceLook} from '@/components/user/user_status';
import {General} from '@/constants/general';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {confirmOutOfOfficeDisabled} from '@/managers/out_of_office';
import {tellingFailure} from '@/managers/snack_bar';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {secureGetFromRecord} from '@/utils/type_tests';

const CHOICES = [General.ONLINE, General.AWAY, General.DND, General.OFFLINE];

const labels = defineMessages({
  away: {id: 'status_dropdown.set_away', defaultMessage: 'Away'},
  dnd: {id: 'status_dropdown.set_dnd', defaultMessage: 'Do Not Disturb'},
  offline: {id: 'status_dropdown.set_offline', defaultMessage: 'Offline'},
  online: {id: 'status_dropdown.set_online', defaultMessage: 'Online'},
  ooo: {id: 'status_dropdown.set_ooo', defaultMessage: 'Out Of Office'},
});

/** Shows the user's presence, and opens the sheet that sets it by hand. */
export function PresenceRow({user}: {user: UserModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();

  const presence = ownPresence.useLatest(serverUrl, '', user.status);

  function apply(status: string) {
    const request = tellingFailure(
      setStatus(serverUrl, {user_id: user.id, status, manual: true, last_activity_at: Date.now()}),
    );
    startDetached(request, 'Setting the presence');
  }

  function choose(status: string) {
    if (user.status === General.OUT_OF_OFFICE) {
      return afterSheet(async () => {
        if (await confirmOutOfOfficeDisabled(intl, status)) {
          apply(status);
        }
      });
    }
    apply(status);
    return dismissBottomSheet();
  }

  const openSheet = () =>
    openMenuSheet({
      title: intl.formatMessage({id: 'user_status.title', defaultMessage: 'Status'}),
      rows: CHOICES.map((status) => {
        const {name, color, label} = presenceLook(status, theme);
        return {
          text: intl.formatMessage(label),
          leftIcon: name,
          leftIconStyles: {color},
          onPress: () => choose(status),
          testID: `user_status.${status}.option`,
        };
      }),
    });

  const {name, color} = presenceLook(presence, theme);
  return (
    <OptionItem
      type='default'
      icon={name}
      iconColor={color}
      label={intl.formatMessage(secureGetFromRecord(labels, presence) ?? labels.offline)}
      action={openSheet}
      testID='account.user_presence.option'
    />
  );
}
