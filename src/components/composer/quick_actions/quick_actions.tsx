import {StyleSheet, View} from 'react-native';

import type {ScreenName} from '@/constants/screens';
import type {BurnOnReadConfig} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import type {PostPriority} from '@/types/post';

import type {TextSetters} from '../keyboard/state';
import {useEditPost} from '../uploads/edit_post_context';
import {AttachmentQuickAction} from './attachment';
import {EmojiQuickAction} from './emoji';

type Props = {
  value: string;
  updateValue: TextSetters['updateValue'];
  focus: () => void;
  fileCount: number;
  maxFileCount: number;
  canUploadFiles: boolean;
  addFiles: (files: FileInfo[]) => void;
  canShowPostPriority?: boolean;
  postPriority: PostPriority;
  updatePostPriority: (priority: PostPriority) => void;
  postBoRConfig?: BurnOnReadConfig;
  updatePostBoRStatus: (config: BurnOnReadConfig) => void;
  location: ScreenName;
  testID: string;
};

// Not built yet.
export function QuickActions({fileCount, maxFileCount, canUploadFiles, addFiles, testID}: Props) {
  const {isEditMode} = useEditPost();
  return (
    <View style={styles.row} testID={testID}>
      <AttachmentQuickAction
        onUploadFiles={addFiles}
        fileCount={fileCount}
        maxFileCount={maxFileCount}
        disabled={!canUploadFiles}
        testID={`${testID}.attachment_action`}
      />
      {!isEditMode && <EmojiQuickAction testID={`${testID}.emoji_action`} />}
    </View>
  );
}

const styles = StyleSheet.create({row: {flexDirection: 'row', alignItems: 'center', paddingLeft: 8}});
