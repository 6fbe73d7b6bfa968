import {answerAlert} from '@test/alerts';

import {getIntlShape} from '@/utils/intl';

import {alertServerLogout, alertServerRemove, confirmAccount, confirmSignInByLink} from './server_alerts';

test.each([alertServerLogout, alertServerRemove, confirmAccount, confirmSignInByLink])(
  '%p names what it is about in the text, since titles are cut',
  async (ask) => {
    const answer = ask('//chat.firm.example.evil.example', getIntlShape());
    const {title, message} = await answerAlert('Cancel');
    expect([title, message]).toEqual([expect.not.stringContaining('evil'), expect.stringContaining('evil.example')]);
    expect(await answer).toBe(false);
  },
);
