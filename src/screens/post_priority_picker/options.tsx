import {useIntl} from 'react-intl';

import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {PostPriorityColors, PostPriorityType} from '@/constants/post';
import {useObservedAll} from '@/database/hooks';
import {observeConfigIntValue} from '@/database/queries/config';
import {
  observeIsPostAcknowledgementsEnabled,
  observePersistentNotificationsEnabled,
} from '@/database/queries/post_settings';
import {useServer} from '@/database/server_context';
import type {PostPriority} from '@/types/post';

const labels = {
  standard: {id: 'post_priority.picker.label.standard', defaultMessage: 'Standard'},
  important: {id: 'post_priority.picker.label.important', defaultMessage: 'Important'},
  urgent: {id: 'post_priority.picker.label.urgent', defaultMessage: 'Urgent'},
  requestAck: {id: 'post_priority.picker.label.request_ack', defaultMessage: 'Request acknowledgement'},
  requestAckDescription: {
    id: 'post_priority.picker.label.request_ack.description',
    defaultMessage: 'Recipients get a button to confirm that they have read your message.',
  },
  persistent: {
    id: 'post_priority.picker.label.persistent_notifications',
    defaultMessage: 'Send persistent notifications',
  },
  persistentDescription: {
    id: 'post_priority.picker.label.persistent_notifications.description',
    defaultMessage:
      'Recipients are notified every {interval, plural, one {minute} other {{interval} minutes}} until they acknowledge or reply.',
  },
};

const PRIORITIES = [
  {priority: PostPriorityType.STANDARD, icon: 'message-text-outline', color: undefined},
  {priority: PostPriorityType.IMPORTANT, icon: 'alert-circle-outline', color: PostPriorityColors.IMPORTANT},
  {priority: PostPriorityType.URGENT, icon: 'alert-outline', color: PostPriorityColors.URGENT},
] as const;

export function PriorityOptions({chosen, onChange}: {chosen: PostPriority; onChange: (chosen: PostPriority) => void}) {
  const intl = useIntl();
  const {database} = useServer();
  const server = useObservedAll(
    () => ({
      hasAcknowledgements: observeIsPostAcknowledgementsEnabled(database),
      hasPersistentNotifications: observePersistentNotificationsEnabled(database),
      interval: observeConfigIntValue(database, 'PersistentNotificationIntervalMinutes'),
    }),
    [database],
  );
  return (
    <>
      {PRIORITIES.map(({priority, icon, color}) => (
        <OptionItem
          key={priority}
          type='select'
          label={intl.formatMessage(labels[priority || 'standard'])}
          icon={icon}
          iconColor={color}
          selected={priority === chosen.priority}
          action={() => onChange({priority, requested_ack: chosen.requested_ack})}
          testID={`post_priority_picker_item.${priority || 'standard'}`}
        />
      ))}
      {server?.hasAcknowledgements && (
        <>
          <MenuDivider />
          <OptionItem
            type='toggle'
            label={intl.formatMessage(labels.requestAck)}
            description={intl.formatMessage(labels.requestAckDescription)}
            icon='check-circle-outline'
            selected={chosen.requested_ack}
            action={(requested_ack) => onChange({...chosen, requested_ack})}
            testID='post_priority_picker_item.requested_ack'
          />
          {server.hasPersistentNotifications && chosen.priority === PostPriorityType.URGENT && (
            <OptionItem
              type='toggle'
              label={intl.formatMessage(labels.persistent)}
              description={intl.formatMessage(labels.persistentDescription, {interval: server.interval})}
              icon='bell-ring-outline'
              selected={chosen.persistent_notifications}
              action={(persistent_notifications) => onChange({...chosen, persistent_notifications})}
              testID='post_priority_picker_item.persistent_notifications'
            />
          )}
        </>
      )}
    </>
  );
}
