import {defineMessages, useIntl} from 'react-intl';

import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {afterSheet} from '@/managers/navigation/sheet';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import type {BrowseType} from './use_channels';

const names = defineMessages({
  archived: {id: 'browse_channels.archivedChannels', defaultMessage: 'Archived Channels'},
  public: {id: 'browse_channels.publicChannels', defaultMessage: 'Public Channels'},
  shared: {id: 'browse_channels.sharedChannels', defaultMessage: 'Shared Channels'},
});

const showing = defineMessages({
  archived: {id: 'browse_channels.showArchivedChannels', defaultMessage: 'Show: Archived Channels'},
  public: {id: 'browse_channels.showPublicChannels', defaultMessage: 'Show: Public Channels'},
  shared: {id: 'browse_channels.showSharedChannels', defaultMessage: 'Show: Shared Channels'},
});

type Props = {types: BrowseType[]; selected: BrowseType; onSelect: (type: BrowseType) => void};

export function ChannelDropdown({types, selected, onSelect}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());

  const open = () =>
    openMenuSheet({
      title: intl.formatMessage({id: 'browse_channels.dropdownTitle', defaultMessage: 'Show'}),
      rows: types.map((type) => ({
        text: intl.formatMessage(names[type]),
        rightIcon: type === selected ? 'check' : undefined,
        rightIconStyles: styles.check,
        onPress: () => afterSheet(() => onSelect(type)),
        testID: `browse_channels.dropdown_slideup_item.${type}_channels`,
      })),
      testID: 'browse_channels.dropdown_slideup',
    });

  return (
    <TouchFeedback onPress={open} style={styles.line} testID='browse_channels.channel_dropdown'>
      <FormattedText
        {...showing[selected]}
        style={styles.text}
        testID={`browse_channels.channel_dropdown.text.${selected}`}
      />
      <VimbraIcon name='menu-down' size={18} color={styles.text.color} />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 4,
    marginHorizontal: 20,
    paddingVertical: 8,
  },
  text: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
  check: {color: theme.buttonBg},
}));
