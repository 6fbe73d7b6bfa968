import {useIntl} from 'react-intl';

import {Screens} from '@/constants/screens';
import {useRewrite} from '@/plugins/agents/rewriting';
import type {PostPriority} from '@/types/post';

import {useOpenSheet} from '../use_open_sheet';
import {QuickActionButton} from './quick_action_button';

export type PriorityChoice = {postPriority: PostPriority; updatePostPriority: (priority: PostPriority) => void};

export function PostPriorityAction({postPriority, updatePostPriority, testID}: PriorityChoice & {testID: string}) {
  return (
    <QuickActionButton
      icon='alert-circle-outline'
      label={useIntl().formatMessage({id: 'post_priority.picker.title', defaultMessage: 'Message priority'})}
      onPress={useOpenSheet(Screens.POST_PRIORITY_PICKER, updatePostPriority, {postPriority})}
      testID={testID}
    />
  );
}

type RewriteProps = {value: string; updateValue: (value: string) => void; testID: string};

export function AIRewriteAction({value, updateValue, testID}: RewriteProps) {
  return (
    <QuickActionButton
      icon='creation-outline'
      label={useIntl().formatMessage({id: 'post_draft.rewrite', defaultMessage: 'Rewrite with AI'})}
      onPress={useOpenSheet(Screens.AGENTS_REWRITE_OPTIONS, updateValue, {originalMessage: value})}
      disabled={useRewrite().isProcessing}
      testID={testID}
    />
  );
}
