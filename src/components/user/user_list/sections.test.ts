import {aUser} from '@test/fixtures';
import {createIntl} from 'react-intl';

import {getIntlConfig} from '@/utils/locale';

import {createProfilesSections} from './sections';

const intl = createIntl(getIntlConfig('en'));
const member = (id: string, isAdmin = false) => ({user_id: id, scheme_admin: isAdmin});

test.each([
  {name: 'by initial, in the order given', members: [], sections: ['first B: bob Bea', 'A: al']},
  {
    name: 'admins before members, and nobody else',
    members: [member('bob'), member('al', true)],
    sections: ['first CHANNEL ADMINS: al', 'MEMBERS: bob'],
  },
  {name: 'without an empty group', members: [member('Bea')], sections: ['first MEMBERS: Bea']},
])('people are listed once, $name', ({members, sections}) => {
  const profiles = ['bob', 'al', 'Bea', 'bob'].map((username) => aUser({id: username, username}));
  const shown = createProfilesSections(intl, profiles, members).map(
    ({id, first, data}) => `${first ? 'first ' : ''}${id}: ${data.map((user) => user.id).join(' ')}`,
  );
  expect(shown).toEqual(sections);
});
