import {useIntl, type MessageDescriptor} from 'react-intl';

import {SlideUpPanelItem} from '@/components/menu/slide_up_panel_item';
import type {SnackBarType} from '@/constants/snack_bar';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {isCopyProtected} from '@/utils/copy_protection';

import type {IconName} from '../vimbra_icon';
import {BottomSheetContent} from './content';
import {copyTextAndClose} from './copy';
import {sheetHeight} from './sizes';

export type CopyOffer = {label: MessageDescriptor; text: string; icon?: IconName; barType?: SnackBarType};

/** Offers to copy the text, unless copying is forbidden on this device. */
export function openCopySheet(label: MessageDescriptor, text: string): void {
  offerToCopy({label, text});
}

/** The same with a row for each of several texts. */
export function offerToCopy(...offers: CopyOffer[]): void {
  if (!isCopyProtected()) {
    bottomSheet(() => <CopyMenu offers={offers} />, [1, sheetHeight({rows: offers.length + 1})]);
  }
}

function CopyMenu({offers}: {offers: CopyOffer[]}) {
  const intl = useIntl();
  return (
    <BottomSheetContent testID='copy_sheet'>
      {offers.map(({label, text, icon = 'content-copy', barType}) => (
        <SlideUpPanelItem
          key={label.id}
          leftIcon={icon}
          text={intl.formatMessage(label)}
          onPress={() => copyTextAndClose(text, barType)}
        />
      ))}
      <SlideUpPanelItem
        destructive
        leftIcon='cancel'
        text={intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'})}
        onPress={dismissBottomSheet}
      />
    </BottomSheetContent>
  );
}
