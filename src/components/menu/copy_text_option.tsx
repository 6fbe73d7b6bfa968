import {copyTextAndClose} from '@/components/bottom_sheet/copy';
import type {ScreenName} from '@/constants/screens';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';

import {BaseOption} from './base_option';

export function CopyTextOption({postMessage, sourceScreen}: {postMessage: string; sourceScreen: ScreenName}) {
  const copy = () => copyTextAndClose(postMessage, SNACK_BAR_TYPE.MESSAGE_COPIED, sourceScreen);
  return (
    <BaseOption
      message={{id: 'mobile.post_info.copy_text', defaultMessage: 'Copy Text'}}
      iconName='content-copy'
      keepsSheet
      onPress={copy}
      testID='post_options.copy_text.option'
    />
  );
}
