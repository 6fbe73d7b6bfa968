import {copyTextAndClose} from '@/components/bottom_sheet/copy';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';

import {BaseOption} from './base_option';

export function CopyTextOption({postMessage}: {postMessage: string}) {
  const copy = () => copyTextAndClose(postMessage, SNACK_BAR_TYPE.MESSAGE_COPIED);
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
