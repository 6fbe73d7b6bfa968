import {defineMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import type {ChecklistContents} from '../../contents';
import {renameChecklist} from '../../item_actions';
import {goToRenameChecklist} from '../../navigation';
import {ProgressBar} from '../../progress_bar';
import {useSavingText} from '../../use_saving_text';

const RENAME = defineMessage({id: 'tactoras.checklist.rename.title', defaultMessage: 'Rename checklist'});

type Props = {
  run: TactoraRunModel;
  contents: ChecklistContents;
  isOpen: boolean;
  isActive: boolean;
  onToggle: () => void;
};

/** The title and progress of a checklist. A press folds or unfolds it. */
export function ChecklistHeader({run, contents, isOpen, isActive, onToggle}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const save = useSavingText(run.id);
  const {checklist, progress} = contents;
  const rename = () =>
    goToRenameChecklist((title) => save(() => renameChecklist(serverUrl, run.id, checklist.id, title)), {
      subtitle: run.name,
      currentTitle: checklist.title,
    });
  const iconColor = dimmedColor(theme);
  return (
    <View style={styles.header} testID={`tactora_run.checklist.${checklist.id}`}>
      <TouchFeedback
        onPress={onToggle}
        aria-expanded={isOpen}
        style={styles.main}
        testID='tactora_run.checklist.toggle'
      >
        <VimbraIcon name={isOpen ? 'chevron-down' : 'chevron-right'} size={18} color={iconColor} />
        <Text numberOfLines={1} style={[styles.title, progress.skipped && styles.skipped]}>
          {checklist.title}
        </Text>
        <FormattedText
          id='tactoras.checklist.progress'
          defaultMessage='{completed, number} / {total, number} done'
          values={{completed: progress.completed, total: progress.totalNumber}}
          style={styles.progress}
        />
      </TouchFeedback>
      <TouchFeedback
        litOnHover
        onPress={rename}
        style={styles.rename}
        accessibilityLabel={`${intl.formatMessage(RENAME)}: ${checklist.title}`}
        testID='tactora_run.checklist.rename'
      >
        <VimbraIcon name='pencil-outline' size={18} color={iconColor} />
      </TouchFeedback>
      <ProgressBar progress={progress.progress} isActive={isActive} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 8,
    paddingHorizontal: 4,
    borderRadius: 4,
    overflow: 'hidden',
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.04),
  },
  main: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 8, paddingVertical: 10},
  title: {...typography('Body', 200, 'SemiBold'), flexShrink: 1, color: theme.centerChannelColor},
  skipped: {textDecorationLine: 'line-through'},
  progress: {...typography('Body', 75), flexShrink: 0, color: dimmedColor(theme)},
  rename: {width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 4},
}));
