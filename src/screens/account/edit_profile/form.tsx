import {useRef} from 'react';
import {type IntlShape, useIntl} from 'react-intl';
import {View} from 'react-native';

import {FloatingTextInput, type FloatingTextInputRef} from '@/components/floating_text_input';
import {FormattedText} from '@/components/formatted_text';
import {FloatingSelector} from '@/components/forms/floating_selector';
import {PAGE_COLUMN} from '@/constants/view';
import type {UserModel} from '@/database/models/user';
import {enterPanel} from '@/platform/focus';
import {keyboard} from '@/platform/keyboard';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {getSelectedOptionIds} from '@/utils/custom_profile';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import type {ProfileField} from './fields';
import type {Edits} from './save';

const SERVICE_NAMES = new Map([
  ['gitlab', 'GitLab'],
  ['google', 'Google Apps'],
  ['ldap', 'AD/LDAP'],
  ['office365', 'Entra ID'],
  ['saml', 'SAML'],
]);

type Props = {
  user: UserModel;
  fields: ProfileField[];
  edits: Edits;
  /** Shown under the username, whichever field has caused it. */
  error?: string;
  onUpdateField: (field: ProfileField, value: string) => void;
  /** Called when the user finishes the last field that can be edited. */
  onFinish: () => void;
};

export function ProfileForm({user, fields, edits, error, onUpdateField, onFinish}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const form = useRef<View>(null);
  const inputs = useRef(new Map<string, FloatingTextInputRef | null>());
  useDidMount(() => enterPanel(form.current));

  function goOnFrom(field: ProfileField) {
    const next = fields.slice(fields.indexOf(field) + 1).find(({isDisabled}) => !isDisabled);
    if (next) {
      inputs.current.get(next.key)?.focus();
    } else {
      startDetached(keyboard.dismiss(), 'Closing the keyboard');
      onFinish();
    }
  }

  function renderField(field: ProfileField) {
    const {key} = field;
    const value = edits.get(key) ?? field.value;
    if (field.options) {
      const choose = (chosen: string) => {
        onUpdateField(field, chosen);
        goOnFrom(field);
      };
      return <SelectField key={key} field={field} value={value} onValueChange={choose} />;
    }
    return (
      <FloatingTextInput
        key={key}
        ref={(input) => {
          inputs.current.set(key, input);
        }}
        label={field.label}
        value={value}
        editable={!field.isDisabled}
        maxLength={field.maxLength}
        error={key === 'username' ? error : undefined}
        helpText={key === 'email' ? explainEmail(intl, user) : undefined}
        onChangeText={(text) => onUpdateField(field, text)}
        onSubmitEditing={() => goOnFrom(field)}
        returnKeyType={field === fields.at(-1) ? 'done' : 'next'}
        blurOnSubmit={false}
        disableFullscreenUI
        rawInput
        testID={`edit_profile_form.${key}.input`}
      />
    );
  }

  return (
    <View ref={form} style={styles.form}>
      {fields.some(({isDisabled}) => isDisabled) && (
        <FormattedText
          id='user.settings.general.field_handled_externally'
          defaultMessage='Some fields below are handled through your login provider. If you want to change them, you’ll need to do so through your login provider.'
          style={styles.notice}
        />
      )}
      {fields.map(renderField)}
    </View>
  );
}

function SelectField({
  field,
  value,
  onValueChange,
}: {
  field: ProfileField;
  value: string;
  onValueChange: (value: string) => void;
}) {
  const intl = useIntl();
  const isMultiselect = field.attribute?.type === 'multiselect';
  return (
    <FloatingSelector
      label={field.label}
      options={field.options}
      disabled={field.isDisabled}
      isMultiselect={isMultiselect}
      placeholder={
        isMultiselect
          ? intl.formatMessage({id: 'mobile.action_menu.select_multiple', defaultMessage: 'Select one or more options'})
          : undefined
      }
      selected={isMultiselect ? getSelectedOptionIds(value, 'multiselect') : value}
      onSelected={(chosen) =>
        onValueChange(Array.isArray(chosen) ? JSON.stringify(chosen.map((option) => option.value)) : chosen.value)
      }
      testID={`edit_profile_form.${field.key}`}
    />
  );
}

function explainEmail(intl: IntlShape, {authService, email}: UserModel) {
  const service = SERVICE_NAMES.get(authService);
  if (!service) {
    return intl.formatMessage({
      id: 'user.edit_profile.email.web_client',
      defaultMessage: 'Email must be updated using a web client or desktop application.',
    });
  }
  return intl.formatMessage(
    {
      id: 'user.edit_profile.email.auth_service',
      defaultMessage:
        'Login occurs through {service}. Email cannot be updated. Email address used for notifications is {email}.',
    },
    {service, email},
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  form: {...PAGE_COLUMN, gap: 20, paddingBottom: 40},
  notice: {...typography('Body', 75), color: dimmedColor(theme)},
}));
