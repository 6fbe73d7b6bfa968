import {defineMessages, type IntlShape} from 'react-intl';
import {combineLatest, type ObservedValueOf, switchMap} from 'rxjs';

import type {UserModel} from '@/database/models/user';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCustomProfileAttributesByUserId, observeCustomProfileFields} from '@/database/queries/custom_profile';
import {observeCustomProfileAttributesEnabled} from '@/database/queries/features';
import {observeCurrentUserId} from '@/database/queries/system';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import type {SelectorOption} from '@/managers/navigation/callbacks';
import {
  type CustomAttribute,
  formatOptionsForSelector,
  isCustomFieldSamlLinked,
  sortCustomProfileAttributes,
} from '@/utils/custom_profile';

const CUSTOM_ATTRS_PREFIX = 'customAttributes';
const CUSTOM_TEXT_LENGTH = 128;

const DIRECTORY_SERVICES = new Set(['ldap', 'saml']);
const NAMING_SERVICES = new Set(['gitlab', 'google', 'office365']);

const labels = defineMessages({
  firstName: {id: 'user.settings.general.firstName', defaultMessage: 'First Name'},
  lastName: {id: 'user.settings.general.lastName', defaultMessage: 'Last Name'},
  username: {id: 'user.settings.general.username', defaultMessage: 'Username'},
  email: {id: 'user.settings.general.email', defaultMessage: 'Email'},
  nickname: {id: 'user.settings.general.nickname', defaultMessage: 'Nickname'},
  position: {id: 'user.settings.general.position', defaultMessage: 'Position'},
});

export type ProfileField = {
  key: string;
  label: string;
  /** The stored value. For a choice, it is the ids of the options. */
  value: string;
  isDisabled: boolean;
  maxLength?: number;
  /** Only the fields that the server defines have these. */
  attribute?: CustomAttribute;
  options?: SelectorOption[];
};

export type OwnProfile = ObservedValueOf<ReturnType<typeof observeOwnProfile>> & {user: UserModel};

export function observeOwnProfile(database: Database) {
  const isSetByDirectory = (name: 'FirstName' | 'LastName' | 'Nickname' | 'Position') =>
    combineLatest(
      [
        observeConfigBooleanValue(database, `Ldap${name}AttributeSet`),
        observeConfigBooleanValue(database, `Saml${name}AttributeSet`),
      ],
      (ldap, saml) => ldap || saml,
    );
  return combineLatest({
    user: observeCurrentUser(database),
    lockedFirstName: isSetByDirectory('FirstName'),
    lockedLastName: isSetByDirectory('LastName'),
    lockedNickname: isSetByDirectory('Nickname'),
    lockedPosition: isSetByDirectory('Position'),
    lockedPicture: observeConfigBooleanValue(database, 'LdapPictureAttributeSet'),
    enableCustomAttributes: observeCustomProfileAttributesEnabled(database),
    customFields: observeCustomProfileFields(database),
    customValues: observeCurrentUserId(database).pipe(
      switchMap((id) => observeCustomProfileAttributesByUserId(database, id)),
    ),
  });
}

/** In the order of the form. */
export function fieldsOf(intl: IntlShape, profile: OwnProfile): ProfileField[] {
  return [...standardFieldsOf(intl, profile), ...(profile.enableCustomAttributes ? customFieldsOf(profile) : [])];
}

function standardFieldsOf(intl: IntlShape, {user, ...locks}: OwnProfile) {
  const isInDirectory = DIRECTORY_SERVICES.has(user.authService);
  const isNamedElsewhere = NAMING_SERVICES.has(user.authService);
  const field = (key: keyof typeof labels, limits: {isDisabled: boolean; maxLength?: number}) => ({
    key,
    label: intl.formatMessage(labels[key]),
    value: user[key],
    ...limits,
  });
  return [
    field('firstName', {isDisabled: isNamedElsewhere || (isInDirectory && locks.lockedFirstName)}),
    field('lastName', {isDisabled: isNamedElsewhere || (isInDirectory && locks.lockedLastName)}),
    field('username', {isDisabled: Boolean(user.authService), maxLength: 22}),
    ...(user.email ? [field('email', {isDisabled: true})] : []),
    field('nickname', {isDisabled: isInDirectory && locks.lockedNickname, maxLength: 64}),
    field('position', {isDisabled: isInDirectory && locks.lockedPosition, maxLength: 128}),
  ];
}

/** Leaves out fields whose value is not loaded yet. The user could replace a value without having seen it. */
function customFieldsOf({customFields, customValues}: OwnProfile) {
  const values = new Map(customValues.map(({fieldId, value}) => [fieldId, value]));
  return customFields
    .filter(({id}) => values.has(id))
    .map((field) => {
      const {id, name, type, attrs} = field;
      const value = values.get(id) ?? '';
      return {
        key: `${CUSTOM_ATTRS_PREFIX}.${id}`,
        label: name,
        value,
        isDisabled: isCustomFieldSamlLinked(field),
        maxLength: CUSTOM_TEXT_LENGTH,
        attribute: {id, name, type, value, sort_order: attrs?.sort_order},
        options: type === 'select' || type === 'multiselect' ? formatOptionsForSelector(field) : undefined,
      };
    })
    .sort((a, b) => sortCustomProfileAttributes(a.attribute, b.attribute));
}
