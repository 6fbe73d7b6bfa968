import {defineMessages} from 'react-intl';

import {PostPriorityType} from '@/constants/post';

import {Tag} from './tag';

const messages = defineMessages({
  important: {id: 'post_priority.label.important', defaultMessage: 'IMPORTANT'},
  urgent: {id: 'post_priority.label.urgent', defaultMessage: 'URGENT'},
});

export function PostPriorityLabel({label}: {label: PostPriorityType}) {
  if (label === PostPriorityType.STANDARD) {
    return null;
  }
  const shared = {size: 'xs', uppercase: true, testID: `${label}_post_priority_label`} as const;
  return label === PostPriorityType.URGENT ? (
    <Tag {...shared} message={messages.urgent} icon='alert-outline' type='danger' />
  ) : (
    <Tag {...shared} message={messages.important} icon='alert-circle-outline' type='info' />
  );
}
