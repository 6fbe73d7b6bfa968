import {useIntl} from 'react-intl';

import {Screens} from '@/constants/screens';
import {type Rewritable, startRewriting, useRewriting} from '@/plugins/agents/rewriting';
import type {PostPriority} from '@/types/post';
import {startDetached} from '@/utils/detached';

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

type RewriteProps = {rewritable: Rewritable; value: string; testID: string};

export function AIRewriteAction({rewritable, value, testID}: RewriteProps) {
  const intl = useIntl();
  return (
    <QuickActionButton
      icon='creation-outline'
      label={intl.formatMessage({id: 'post_draft.rewrite', defaultMessage: 'Rewrite with AI'})}
      onPress={useOpenSheet(
        Screens.AGENTS_REWRITE_OPTIONS,
        (request) => startDetached(startRewriting(rewritable, request, intl), 'Rewriting a message'),
        {originalMessage: value},
      )}
      disabled={useRewriting(rewritable).isRunning}
      testID={testID}
    />
  );
}
