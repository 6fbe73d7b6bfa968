import {useIntl, type MessageDescriptor} from 'react-intl';
import {Text} from 'react-native';

import {SlideUpPanelItem} from '@/components/menu/slide_up_panel_item';
import type {SnackBarType} from '@/constants/snack_bar';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {isCopyProtected} from '@/utils/copy_protection';

import type {IconName} from '../vimbra_icon';
import {BottomSheetContent} from './content';
import {copyTextAndClose} from './copy';

export type CopyOffer = {
  label: MessageDescriptor;
  text: string;
  icon?: IconName;
  barType?: SnackBarType;
  /** Shows the text above the rows, because the label of a link need not tell where it leads. */
  isShown?: boolean;
};

/** Offers to copy the text, unless copying is forbidden on this device. */
export function openCopySheet(label: MessageDescriptor, text: string): void {
  offerToCopy({label, text});
}

/** Like `openCopySheet`, with a row for each of several texts. */
export function offerToCopy(...offers: CopyOffer[]): void {
  if (!isCopyProtected()) {
    bottomSheet(() => <CopyMenu offers={offers} />);
  }
}

function CopyMenu({offers}: {offers: CopyOffer[]}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  return (
    <BottomSheetContent testID='copy_sheet'>
      {offers.map(
        ({isShown, text}) =>
          isShown && (
            <Text key={text} numberOfLines={2} style={styles.shown}>
              {text}
            </Text>
          ),
      )}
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

const getStyles = makeStyleSheetFromTheme((theme) => ({
  shown: {...typography('Body', 75), marginBottom: 12, color: dimmedColor(theme)},
}));
