import {useEffect, useRef, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {fetchCustomProfileAttributes} from '@/actions/remote/custom_profile';
import {ErrorTextComponent} from '@/components/states/error_text';
import {Loading} from '@/components/states/loading';
import {ProfilePicture} from '@/components/user/profile_picture';
import {VimbraIcon} from '@/components/vimbra_icon';
import {USER_PROFILE_PICTURE_SIZE} from '@/constants/profile';
import {useObserved} from '@/database/hooks';
import {useServer, useServerUrl} from '@/database/server_context';
import {useFormRequest} from '@/managers/navigation/back';
import {keyboard, KeyboardAwareScrollView} from '@/platform/keyboard';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {getErrorMessage} from '@/utils/errors';
import {discardPickedFile} from '@/utils/file/picked';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {EditorFrame, type EditorProps, useCloseEditor} from '../editor';
import {fieldsOf, observeOwnProfile, type OwnProfile, type ProfileField} from './fields';
import {ProfileForm} from './form';
import {EditProfilePicture} from './picture';
import {changedFields, type Edits, type PictureChange, type SaveFailure, saveProfile} from './save';

export const profileMessages = defineMessages({
  title: {id: 'mobile.screen.your_profile', defaultMessage: 'Your Profile'},
  save: {id: 'mobile.account.settings.save', defaultMessage: 'Save'},
});

const ROOM_ABOVE_KEYBOARD = 62;

export function EditProfile({isTablet}: EditorProps) {
  const {database} = useServer();
  const profile = useObserved(() => observeOwnProfile(database), [database]);
  return profile?.user ? <ProfileEditor profile={{...profile, user: profile.user}} isTablet={isTablet} /> : null;
}

function ProfileEditor({profile, isTablet}: EditorProps & {profile: OwnProfile}) {
  const {user} = profile;
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const fields = fieldsOf(intl, profile);
  const editing = useEditing(user.id, fields, useCloseEditor(isTablet));
  const {failure, isSaving} = editing;
  return (
    <EditorFrame
      isTablet={isTablet}
      title={profileMessages.title}
      action={profileMessages.save}
      onPress={editing.save}
      enabled={editing.canSave && !isSaving}
      testID='edit_profile'
    >
      {failure?.part === 'picture' && <ProfileError error={failure.error} />}
      <KeyboardAwareScrollView bottomOffset={ROOM_ABOVE_KEYBOARD} keyboardShouldPersistTaps='handled'>
        <View style={styles.picture}>
          {profile.lockedPicture ? (
            <ProfilePicture author={user} size={USER_PROFILE_PICTURE_SIZE} showStatus={false} />
          ) : (
            <EditProfilePicture user={user} change={editing.picture} onChange={editing.changePicture} />
          )}
        </View>
        <ProfileForm
          user={user}
          fields={fields}
          edits={editing.edits}
          error={failure?.part === 'fields' ? getErrorMessage(failure.error, intl) : undefined}
          onUpdateField={editing.changeField}
          onFinish={editing.finish}
        />
      </KeyboardAwareScrollView>
      {isSaving && <Loading size='large' containerStyle={styles.updating} />}
    </EditorFrame>
  );
}

function useEditing(userId: string, fields: ProfileField[], close: () => unknown) {
  const serverUrl = useServerUrl();
  const [edits, setEdits] = useState<Edits>(new Map());
  const [picture, setPicture] = useState<PictureChange>();
  const [failure, setFailure] = useState<SaveFailure>();
  const canSave = Boolean(picture) || changedFields(fields, edits).length > 0;
  // A choice in the last field saves the form at once, before React has updated the state.
  const latestEdits = useRef(edits);
  useDidMount(() => startDetached(fetchCustomProfileAttributes(serverUrl, userId), 'Fetching my attributes'));

  // The picture is kept until saving has ended: somebody who has left the form can still be asked to send it again.
  const saved = useRef<Promise<unknown>>(Promise.resolve());
  useEffect(() => {
    const discard = () => picture && discardPickedFile(serverUrl, picture);
    return () => startDetached(saved.current.then(discard), 'Discarding a picture');
  }, [serverUrl, picture]);

  const ask = useFormRequest();
  const [save, isSaving] = useOneAtATime(async () => {
    setFailure(undefined);
    const request = ask(() => saveProfile(serverUrl, userId, {fields, edits: latestEdits.current, picture}));
    saved.current = request;
    const failed = await request;
    setFailure(failed);
    await (failed ? keyboard.dismiss() : close());
  });

  function changeField(field: ProfileField, value: string) {
    latestEdits.current = new Map(latestEdits.current).set(field.key, value);
    setEdits(latestEdits.current);
  }

  return {
    edits,
    picture,
    canSave,
    isSaving,
    failure,
    changeField,
    changePicture: setPicture,
    save,
    finish: () => canSave && save(),
  };
}

function ProfileError({error}: {error: unknown}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View style={styles.error}>
      <VimbraIcon name='alert-outline' size={18} color={theme.errorTextColor} />
      <ErrorTextComponent error={error} textStyle={styles.errorText} testID='edit_profile.error.text' />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  picture: {alignItems: 'center', padding: 24},
  updating: {position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center'},
  error: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 20,
    backgroundColor: changeOpacity(theme.errorTextColor, 0.08),
  },
  errorText: {flexShrink: 1},
}));
