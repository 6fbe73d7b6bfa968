import {Fragment} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {View} from 'react-native';

import {MenuDivider} from '@/components/menu/menu_divider';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {type FileFilter, FileFilters} from '@/utils/file/kinds';

import {BottomSheetContent} from '../bottom_sheet/content';
import {OptionItem} from '../option_item';
import {VimbraIcon} from '../vimbra_icon';

const FILTERS = Object.values(FileFilters);

export const FilterData: Record<FileFilter, MessageDescriptor> = defineMessages({
  ALL: {id: 'screen.search.results.filter.all_file_types', defaultMessage: 'All file types'},
  DOCUMENTS: {id: 'screen.search.results.filter.documents', defaultMessage: 'Documents'},
  SPREADSHEETS: {id: 'screen.search.results.filter.spreadsheets', defaultMessage: 'Spreadsheets'},
  PRESENTATIONS: {id: 'screen.search.results.filter.presentations', defaultMessage: 'Presentations'},
  CODE: {id: 'screen.search.results.filter.code', defaultMessage: 'Code'},
  IMAGES: {id: 'screen.search.results.filter.images', defaultMessage: 'Images'},
  AUDIO: {id: 'screen.search.results.filter.audio', defaultMessage: 'Audio'},
  VIDEOS: {id: 'screen.search.results.filter.videos', defaultMessage: 'Videos'},
});

type Props = {filter: FileFilter; onChange: (filter: FileFilter) => void};

/** Opens the sheet of file types, and bears a dot while one of them is chosen. */
export function FileFilterButton(props: Props) {
  const styles = getStyles(useTheme());
  const title = useIntl().formatMessage({
    id: 'screen.search.results.filter.title',
    defaultMessage: 'Filter by file type',
  });
  const open = () => bottomSheet(() => <FileTypeFilter {...props} title={title} />);
  return (
    <TouchFeedback
      onPress={open}
      style={styles.button}
      accessibilityLabel={title}
      testID='search.filters.file_type_icon'
    >
      <VimbraIcon name='filter-variant' style={styles.icon} />
      {props.filter !== FileFilters.ALL && <View style={styles.dot} testID='search.filters.badge' />}
    </TouchFeedback>
  );
}

function FileTypeFilter({filter: current, onChange, title}: Props & {title: string}) {
  const intl = useIntl();
  const pick = (filter: FileFilter) => {
    if (filter !== current) {
      onChange(filter);
    }
    return dismissBottomSheet();
  };
  return (
    <BottomSheetContent title={title} testID='search.filters'>
      {FILTERS.map((filter, index) => (
        <Fragment key={filter}>
          {index > 0 && <MenuDivider marginTop={0} marginBottom={0} />}
          <OptionItem
            type='select'
            label={intl.formatMessage(FilterData[filter])}
            selected={filter === current}
            action={() => pick(filter)}
          />
        </Fragment>
      ))}
    </BottomSheetContent>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {padding: 8, borderRadius: 4},
  icon: {color: dimmedColor(theme)},
  dot: {position: 'absolute', top: 6, right: 4, width: 8, height: 8, borderRadius: 4, backgroundColor: theme.buttonBg},
}));
