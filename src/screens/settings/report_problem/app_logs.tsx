import {useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {from} from 'rxjs';

import {Button} from '@/components/button';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useObserved} from '@/database/hooks';
import {documents} from '@/platform/documents';
import {folderOf} from '@/platform/files';
import {logFile} from '@/platform/logs';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {deleteFile} from '@/utils/file/cache';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {logDebug} from '@/utils/log';

export function AppLogs() {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const paths = useObserved(() => from(logFile.paths().catch((): string[] => [])), []);
  const download = usePreventDoubleTap(() => paths && saveArchive(paths));

  if (!paths) {
    return <Loading size='large' />;
  }
  return (
    <>
      {paths.length > 0 && <LogFileItem />}
      <View style={styles.buttonLine}>
        <Button
          emphasis='tertiary'
          iconName='download-outline'
          text={formatMessage({id: 'screen.report_problem.logs.download', defaultMessage: 'Download App Logs'})}
          disabled={paths.length === 0}
          onPress={download}
        />
      </View>
    </>
  );
}

function LogFileItem() {
  const styles = getStyles(useTheme());
  const [today] = useState(() => new Date());
  const day = today.getFullYear() * 10_000 + (today.getMonth() + 1) * 100 + today.getDate();
  return (
    <View style={styles.card}>
      <VimbraIcon name='file-zip-outline-large' style={styles.icon} />
      <View>
        <Text style={styles.name}>{`Logs_${day}`}</Text>
        <Text style={styles.type}>{'ZIP'}</Text>
      </View>
    </View>
  );
}

async function saveArchive(paths: string[]) {
  const archive = await documents.createZipFile(paths);
  if (!archive) {
    return;
  }
  try {
    await documents.saveFile(archive);
  } catch (error) {
    logDebug('Failed to create save file', error);
  } finally {
    deleteFile(folderOf(archive));
  }
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  icon: {fontSize: 40, color: theme.buttonBg},
  name: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
  type: {...typography('Body', 75), color: dimmedColor(theme)},
  buttonLine: {flexDirection: 'row', marginVertical: 10},
}));
