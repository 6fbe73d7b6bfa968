import type {Ref} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {fetchStatusInBatch} from '@/actions/remote/status';
import {useRecord} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme, makeStyleSheetFromValue} from '@/theme/styles';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {isBot} from '@/utils/user';

import {UserStatus} from '../user_status';
import {ProfileImage, type ProfileImageProps} from './image';

type Props = Omit<ProfileImageProps, 'size'> & {
  size?: number;
  showStatus?: boolean;
  /** Replaces the stored presence. */
  presence?: string;
  statusSize?: number;
  containerStyle?: StyleProp<ViewStyle>;
  statusStyle?: StyleProp<ViewStyle>;
  /** For a parent that measures or animates the picture. */
  forwardRef?: Ref<View>;
  testID?: string;
};

/** A user's round picture with the presence at its corner. It follows a stored user by itself. */
export function ProfilePicture({
  size = 64,
  showStatus = true,
  presence,
  statusSize = 14,
  containerStyle,
  statusStyle,
  forwardRef,
  testID,
  ...image
}: Props) {
  const styles = getStyles(useTheme());
  const currentServerUrl = useServerUrl();
  const author = useRecord(image.author);
  const person = showStatus && author && !isBot(author) ? author : undefined;
  const status = person && (presence ?? person.status);

  useDidMount(() => {
    if (person && !person.status) {
      fetchStatusInBatch(image.url || currentServerUrl, person.id);
    }
  });

  return (
    <View ref={forwardRef} style={[styles.container, ofSize(size).container, containerStyle]} testID={testID}>
      <ProfileImage {...image} size={size} />
      {status ? (
        <View style={[styles.status, statusStyle, ofSize(statusSize).disc]}>
          <UserStatus size={statusSize} status={status} />
        </View>
      ) : null}
    </View>
  );
}

const ofSize = makeStyleSheetFromValue((size: number) => ({
  container: {width: size, height: size},
  disc: {borderRadius: size},
}));

const getStyles = makeStyleSheetFromTheme((theme) => ({
  container: {alignItems: 'center', justifyContent: 'center'},
  status: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: theme.centerChannelBg,
    backgroundColor: theme.centerChannelBg,
  },
}));
