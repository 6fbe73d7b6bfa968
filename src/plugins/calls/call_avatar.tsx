import {View} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {ProfilePicture} from '@/components/user/profile_picture';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {UserModel} from '@/database/models/user';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {CallReaction} from '@/types/call';

type Props = {
  userModel?: UserModel;
  /** The call's server, which has the picture. */
  serverUrl: string;
  /** The diameter of the picture. The avatar is larger, because it always keeps room for the halo of a speaker. */
  size: number;
  speaking?: boolean;
  /** When it is missing, no microphone is drawn. */
  muted?: boolean;
  reaction?: CallReaction['emoji'];
  sharingScreen?: boolean;
  raisedHand?: boolean;
};

/** Somebody in a call, with signs for speaking, muted, a raised hand, a shared screen or a reaction. */
export function CallAvatar({userModel, serverUrl, size, speaking = false, muted, ...signs}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {ring, ...measures} = measuresOf(size);
  return (
    <View style={[styles.disc, discOf(size + 4 * ring), speaking && styles.outerHalo]}>
      <View style={[styles.disc, discOf(size + 2 * ring), speaking && styles.innerHalo]}>
        <View>
          {userModel ? (
            <ProfilePicture author={userModel} url={serverUrl} size={size} showStatus={false} />
          ) : (
            <VimbraIcon name='account-outline' size={size} color={changeOpacity(theme.buttonColor, 0.72)} />
          )}
          {muted !== undefined && (
            <View
              style={[
                styles.disc,
                styles.microphone,
                discOf(measures.microphone),
                {backgroundColor: muted ? styles.muted.backgroundColor : theme.onlineIndicator},
              ]}
            >
              <VimbraIcon
                name={muted ? 'microphone-off' : 'microphone'}
                size={measures.microphoneIcon}
                color={theme.buttonColor}
              />
            </View>
          )}
          <Sign {...signs} measures={measures} />
        </View>
      </View>
    </View>
  );
}

type SignProps = Pick<Props, 'reaction' | 'sharingScreen' | 'raisedHand'> & {
  measures: Omit<ReturnType<typeof measuresOf>, 'ring'>;
};

/** There is room for one sign only. A reaction comes first, because it soon passes. */
function Sign({reaction, sharingScreen, raisedHand, measures}: SignProps) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const disc = [styles.disc, styles.sign, discOf(measures.sign)];
  if (reaction) {
    return (
      <View style={[disc, styles.reaction]}>
        <EmojiWrapper emojiName={reaction.name} literal={reaction.literal} size={measures.emoji} />
      </View>
    );
  }
  if (sharingScreen) {
    return (
      <View style={[disc, {backgroundColor: theme.dndIndicator}]}>
        <VimbraIcon name='monitor' size={measures.signIcon} color={theme.buttonColor} />
      </View>
    );
  }
  return raisedHand ? (
    <View style={[disc, {backgroundColor: theme.buttonColor}]}>
      <VimbraIcon name='hand-right' size={measures.signIcon} color={theme.awayIndicator} />
    </View>
  ) : null;
}

function measuresOf(size: number) {
  if (size <= 72) {
    return {ring: 3, microphone: 28, microphoneIcon: 18, sign: 32, signIcon: 22, emoji: 18};
  }
  const scale = size / 96;
  return {
    ring: 6 * scale,
    microphone: 36 * scale,
    microphoneIcon: 24 * scale,
    sign: 40 * scale,
    signIcon: 28 * scale,
    emoji: 24 * scale,
  };
}

function discOf(size: number) {
  return {width: size, height: size, borderRadius: size / 2};
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  disc: {alignItems: 'center', justifyContent: 'center'},
  outerHalo: {backgroundColor: changeOpacity(theme.onlineIndicator, 0.24)},
  innerHalo: {backgroundColor: changeOpacity(theme.onlineIndicator, 0.32)},
  microphone: {position: 'absolute', right: -5, bottom: 0},
  // Opaque, because it lies on the picture.
  muted: {backgroundColor: '#5b606b'},
  sign: {position: 'absolute', top: -5, right: -8},
  reaction: {backgroundColor: theme.buttonColor},
}));
