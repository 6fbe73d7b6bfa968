import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {View} from 'react-native';

import {keepForUpload} from '@/actions/local/picked_files';
import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {FilePickerUtil} from '@/components/composer/attachments/file_picker';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ProfilePicture} from '@/components/user/profile_picture';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {ACCOUNT_OUTLINE_IMAGE} from '@/constants/profile';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import {afterSheet} from '@/managers/navigation/sheet';
import {device} from '@/platform/device';
import {files} from '@/platform/files';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import type {PictureChange} from './save';

const SIZE = 128;

const messages = defineMessages({
  change: {id: 'user.edit_profile.profile_photo.change_photo', defaultMessage: 'Change profile photo'},
  camera: {id: 'mobile.file_upload.camera_photo', defaultMessage: 'Take a photo'},
  library: {id: 'mobile.file_upload.library', defaultMessage: 'Choose from photo library'},
  browse: {id: 'mobile.file_upload.browse', defaultMessage: 'Attach a file'},
  remove: {id: 'mobile.edit_profile.remove_profile_photo', defaultMessage: 'Remove Photo'},
});

type Props = {user: UserModel; change?: PictureChange; onChange: (change: PictureChange) => void};

/** Shows the picture as it will be once the profile is saved. */
export function EditProfilePicture({user, change, onChange}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const title = intl.formatMessage(messages.change);

  const openSheet = () => {
    const picker = new FilePickerUtil(intl, async ([picked]) => {
      const copy = await keepForUpload(serverUrl, picked);
      if (copy) {
        onChange({localPath: copy.localPath});
      }
    });
    const row = (message: MessageDescriptor, leftIcon: IconName, act: () => unknown) => ({
      text: intl.formatMessage(message),
      leftIcon,
      onPress: () => afterSheet(act),
    });
    const camera = row(messages.camera, 'camera-outline', () => picker.attachFileFromCamera());
    const removal = {...row(messages.remove, 'trash-can-outline', () => onChange({})), destructive: true};
    openMenuSheet({
      title,
      rows: [
        ...(device.hasMouse() ? [] : [camera]),
        row(messages.library, 'file-generic-outline', () => picker.attachFileFromPhotoGallery()),
        row(messages.browse, 'file-multiple-outline', () => picker.attachFileFromFiles({type: 'image/*'})),
        ...(user.lastPictureUpdate ? [removal] : []),
      ],
    });
  };

  const source = change && (change.localPath ? {uri: files.displayUri(change.localPath)} : ACCOUNT_OUTLINE_IMAGE);
  return (
    <TouchFeedback onPress={openSheet} accessibilityLabel={title} style={styles.circle} testID='edit_profile.picture'>
      <ProfilePicture author={user} source={source} size={SIZE} iconSize={SIZE / 2} showStatus={false} />
      <View style={styles.badge}>
        <VimbraIcon name='camera-outline' size={24} style={styles.camera} />
      </View>
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  circle: {borderRadius: SIZE / 2, backgroundColor: changeOpacity(theme.centerChannelColor, 0.08)},
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
  },
  camera: {color: dimmedColor(theme)},
}));
