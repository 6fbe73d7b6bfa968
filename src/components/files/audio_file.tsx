import {useState} from 'react';
import {useIntl} from 'react-intl';
import {Text} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ProgressBar} from '@/components/states/progress_bar';
import {VimbraIcon} from '@/components/vimbra_icon';
import {ALERT} from '@/constants/live_region';
import {useServerUrl} from '@/database/server_context';
import {MediaPlayer} from '@/platform/media';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {logDebug} from '@/utils/log';
import {formatTime} from '@/utils/time';

import {fileDisplayUri} from './display_uri';
import type {FileRules} from './open_file';
import {PostedUploadProgress} from './upload_progress';
import {useDownloadFileAndPreview} from './use_download_and_preview';
import {usePlayback} from './use_playback';

/** Plays a sound in its post. Nothing is fetched before the first press. */
export function AudioFile({file, ...rules}: FileRules & {file: FileInfo}) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const [state, setState] = useState<'untouched' | 'started' | 'failed'>('untouched');
  const {time, duration, progress, seek, button, playerProps} = usePlayback(fileDisplayUri(useServerUrl(), file));
  const {toggleDownloadAndPreview} = useDownloadFileAndPreview(rules);

  function playOrPause() {
    setState('started');
    button.onPress();
  }
  function fail(error: unknown) {
    logDebug('error on playing a sound', error);
    playerProps.onInterrupted();
    setState('failed');
  }
  // The frame takes the presses that would open the post's thread.
  return (
    <PressArea role='group' aria-label={file.name} tabIndex={-1} style={styles.player}>
      {state === 'started' && <MediaPlayer {...playerProps} onError={fail} style={styles.unseen} />}
      <TouchFeedback onPress={playOrPause} accessibilityLabel={formatMessage(button.label)} style={styles.play}>
        <VimbraIcon name={button.iconName} color={theme.buttonBg} />
      </TouchFeedback>
      {state === 'failed' ? (
        <Text {...ALERT} style={[styles.text, styles.wide]}>
          {formatMessage({id: 'audio.loading_error', defaultMessage: 'Error loading audio.'})}
        </Text>
      ) : (
        <>
          <ProgressBar
            progress={progress}
            color={theme.buttonBg}
            withCursor
            onSeek={(fraction) => seek(fraction * duration)}
            containerStyle={styles.wide}
          />
          <Text style={styles.text}>{formatTime(time || duration)}</Text>
        </>
      )}
      {!rules.enableSecureFilePreview && (
        <TouchFeedback
          onPress={() => toggleDownloadAndPreview(file)}
          hitSlop={8}
          accessibilityLabel={formatMessage({
            id: 'screen.search.results.file_options.download',
            defaultMessage: 'Download',
          })}
        >
          <VimbraIcon name='download-outline' color={dimmedColor(theme)} />
        </TouchFeedback>
      )}
      <PostedUploadProgress fileId={file.id} />
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  player: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
  },
  unseen: {position: 'absolute', width: 0, height: 0},
  play: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: changeOpacity(theme.buttonBg, 0.12),
  },
  wide: {flex: 1},
  text: {...typography('Body', 75, 'SemiBold'), color: theme.centerChannelColor},
}));
