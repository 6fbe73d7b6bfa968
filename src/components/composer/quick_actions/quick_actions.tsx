import {StyleSheet, View} from 'react-native';

import type {DraftPlace} from '@/actions/local/draft_change';
import {useObservedAll} from '@/database/hooks';
import {observeIsBoREnabled, observeIsPostPriorityEnabled} from '@/database/queries/post_settings';
import {useServer} from '@/database/server_context';
import {observeHasAgents} from '@/plugins/agents/agent_list';
import type {Rewritable} from '@/plugins/agents/rewriting';
import type {FileInfo} from '@/types/file';

import type {TextSetters} from '../keyboard/state';
import {AttachmentQuickAction} from './attachment';
import {BoRQuickAction, type BurnChoice} from './burn_on_read';
import {EmojiQuickAction} from './emoji';
import {InputQuickAction} from './input';
import {AIRewriteAction, PostPriorityAction, type PriorityChoice} from './sheet_openers';

export const QUICK_ACTIONS_HEIGHT = 44;

type Props = {
  /** Left out while a post is edited. */
  place?: DraftPlace;
  rewritable: Rewritable;
  value: string;
  updateValue: TextSetters['updateValue'];
  fileCount: number;
  maxFileCount: number;
  canUploadFiles: boolean;
  addFiles: (files: FileInfo[]) => void;
  /** `priority` and `burnOnRead` are offered only if they are given and the server supports them. */
  priority?: PriorityChoice;
  burnOnRead?: BurnChoice;
  testID: string;
};

/** The row of tools under a message's text. */
export function QuickActions({place, value, updateValue, priority, burnOnRead, testID, ...props}: Props) {
  const {serverUrl, database} = useServer();
  const has = useObservedAll(
    () => ({
      agents: observeHasAgents(serverUrl),
      priority: observeIsPostPriorityEnabled(database),
      burnOnRead: observeIsBoREnabled(database),
    }),
    [serverUrl, database],
  );
  const text = {value, updateValue};
  return (
    <View style={styles.row} testID={testID}>
      <AttachmentQuickAction
        place={place}
        onUploadFiles={props.addFiles}
        fileCount={props.fileCount}
        maxFileCount={props.maxFileCount}
        disabled={!props.canUploadFiles}
        testID={`${testID}.attachment_action`}
      />
      <InputQuickAction {...text} inputType='at' disabled={value.endsWith('@')} testID={`${testID}.at_input_action`} />
      {place && (
        <InputQuickAction {...text} inputType='slash' disabled={value !== ''} testID={`${testID}.slash_input_action`} />
      )}
      {place && <EmojiQuickAction testID={`${testID}.emoji_action`} />}
      {has?.agents && (
        <AIRewriteAction rewritable={props.rewritable} value={value} testID={`${testID}.ai_rewrite_action`} />
      )}
      {has?.priority && priority && <PostPriorityAction {...priority} testID={`${testID}.post_priority_action`} />}
      {has?.burnOnRead && burnOnRead && <BoRQuickAction {...burnOnRead} testID={`${testID}.bor_action`} />}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {height: QUICK_ACTIONS_HEIGHT, flexShrink: 1, flexDirection: 'row', alignItems: 'center', paddingLeft: 8},
});
