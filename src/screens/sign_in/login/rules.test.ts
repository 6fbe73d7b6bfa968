import {createIntl} from 'react-intl';

import {getLoginIdLabel} from './rules';

test.each<{locale: string; texts: Record<string, string>; label: string}>([
  {locale: 'en', texts: {}, label: 'Email or Username'},
  {
    locale: 'vi-VN',
    texts: {'login.or': 'hoặc', 'login.username': 'Tên người dùng'},
    label: 'Email hoặc tên người dùng',
  },
  {locale: 'de-AT', texts: {'login.or': 'oder', 'login.username': 'Benutzername'}, label: 'Email oder Benutzername'},
])('in $locale the field asks for "$label"', ({locale, texts, label}) => {
  const intl = createIntl({locale, messages: texts, onError() {}});
  const config = {EnableSignInWithEmail: 'true', EnableSignInWithUsername: 'true'};
  expect(getLoginIdLabel(config, intl)).toBe(label);
});
