import {useIntl, type MessageDescriptor} from 'react-intl';

import {afterSheet, bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {setClipboardText} from '@/platform/clipboard';
import {isCopyProtected} from '@/utils/copy_protection';

import {SlideUpPanelItem} from '../slide_up_panel_item';
import {BottomSheetContent} from './content';
import {sheetHeight} from './sizes';

/** Offers to copy the text, unless copying is forbidden on this device. */
export function openCopySheet(label: MessageDescriptor, text: string): void {
  if (!isCopyProtected()) {
    bottomSheet(() => <CopyMenu label={label} text={text} />, [1, sheetHeight({rows: 2})]);
  }
}

function CopyMenu({label, text}: {label: MessageDescriptor; text: string}) {
  const intl = useIntl();
  return (
    <BottomSheetContent testID='copy_sheet'>
      <SlideUpPanelItem
        leftIcon='content-copy'
        text={intl.formatMessage(label)}
        onPress={() => afterSheet(() => setClipboardText(text))}
      />
      <SlideUpPanelItem
        destructive
        leftIcon='cancel'
        text={intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'})}
        onPress={dismissBottomSheet}
      />
    </BottomSheetContent>
  );
}
