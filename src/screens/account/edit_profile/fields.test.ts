import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {getIntlShape} from '@/utils/intl';

import {fieldsOf, observeOwnProfile} from './fields';

test.each([
  {service: '', locked: ['email']},
  {service: 'ldap', locked: ['lastName', 'username', 'email', 'position']},
  {service: 'saml', locked: ['lastName', 'username', 'email', 'position']},
  {service: 'gitlab', locked: ['firstName', 'lastName', 'username', 'email']},
  {service: 'openid', locked: ['username', 'email']},
])('whoever signs in through "$service" cannot edit $locked', async ({service, locked}) => {
  const {database} = await signedInServer({
    config: {LdapLastNameAttributeSet: 'true', SamlPositionAttributeSet: 'true'},
  });
  const profile = await firstValueFrom(observeOwnProfile(database));
  const user = profile.user!;
  await user.update((row) => {
    row.authService = service;
  });
  const fields = fieldsOf(getIntlShape('en'), {...profile, user});
  expect(fields.filter(({isDisabled}) => isDisabled).map(({key}) => key)).toEqual(locked);
});
