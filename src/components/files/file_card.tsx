import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {FormattedDate} from '@/components/dates/formatted_date';
import {useClock} from '@/components/dates/use_clock';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {getFormattedFileSize} from '@/utils/file/size';
import {readableName} from '@/utils/text';

import {PostedUploadProgress} from './upload_progress';

const DATE_FORMAT = {month: 'short', day: 'numeric', hour: 'numeric', minute: 'numeric'} as const;

export type FileCardOptions = {
  file: FileInfo;
  channelName?: string;
  showDate?: boolean;
  isPressDisabled?: boolean;
  /** Gives the card its options button. */
  onOptionsPress?: (file: FileInfo) => void;
  optionSelected?: boolean;
};

type Props = FileCardOptions & {icon: ReactNode; onPress: () => void};

export function FileCard({
  file,
  icon,
  channelName,
  showDate,
  isPressDisabled,
  onPress,
  onOptionsPress,
  optionSelected,
}: Props) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.card}>
      <TouchFeedback onPress={onPress} disabled={isPressDisabled} style={styles.main} testID={`${file.id}-file`}>
        <View style={styles.icon}>{icon}</View>
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {readableName(file.name).trim()}
          </Text>
          <View style={styles.facts}>
            {Boolean(channelName) && (
              <Text numberOfLines={1} style={styles.channel}>
                {channelName}
              </Text>
            )}
            <Text style={styles.fact}>
              {getFormattedFileSize(file.size)}
              {showDate && file.create_at ? (
                <>
                  {' • '}
                  <CreationTime value={file.create_at} />
                </>
              ) : null}
            </Text>
          </View>
        </View>
      </TouchFeedback>
      {onOptionsPress && <FileOptionsIcon onPress={() => onOptionsPress(file)} selected={optionSelected} />}
      <PostedUploadProgress fileId={file.id} />
    </View>
  );
}

function CreationTime({value}: {value: number}) {
  const {zone, isMilitaryTime} = useClock();
  const hourCycle = isMilitaryTime ? 'h23' : 'h12';
  return <FormattedDate value={value} format={{...DATE_FORMAT, hourCycle}} timezone={zone} />;
}

function FileOptionsIcon({onPress, selected}: {onPress: () => void; selected?: boolean}) {
  const styles = getStyles(useTheme());
  const label = useIntl().formatMessage({id: 'file.options', defaultMessage: 'File options'});
  return (
    <TouchFeedback onPress={onPress} style={[styles.options, selected && styles.selected]} accessibilityLabel={label}>
      <VimbraIcon name='dots-horizontal' size={18} style={styles.dots} />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.24),
  },
  main: {flex: 1, flexDirection: 'row', alignItems: 'center'},
  icon: {marginVertical: 8, marginLeft: 6, marginRight: 7},
  texts: {flex: 1, paddingVertical: 6, paddingRight: 10},
  name: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
  facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 4, marginTop: 2},
  channel: {
    ...typography('Body', 50, 'SemiBold'),
    flexShrink: 1,
    paddingHorizontal: 4,
    borderRadius: 4,
    color: dimmedColor(theme),
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  fact: {...typography('Body', 75), color: dimmedColor(theme)},
  options: {marginRight: 6, padding: 13, borderRadius: 4},
  selected: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  dots: {color: dimmedColor(theme)},
}));
