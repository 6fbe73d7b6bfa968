import {control as alerts} from '@/platform/alerts/driver.sim';
import {control as links} from '@/platform/links/driver.sim';

import {getIntlShape} from '../intl';
import {delay} from '../promises';
import {handleDeepLink, openLink} from './open_link';

const SERVER = 'https://chat.example';
const CHANNEL = `${SERVER}/crew/channels/news`;

afterEach(() => [alerts, links].forEach((control) => control.reset()));

test.each([
  {link: '', error: false, handled: 0, opened: []},
  {link: 'HTTPS://site.example/Page', error: false, handled: 0, opened: ['https://site.example/Page']},
  {link: CHANNEL, error: false, handled: 1, opened: []},
  {link: CHANNEL, error: true, handled: 1, opened: [CHANNEL]},
  {link: 'javascript:alert(1)', error: false, handled: 0, opened: [], alert: 'Unable to open the link.'},
  {link: 'file:///data/secret', error: false, handled: 0, opened: [], alert: 'Unable to open the link.'},
])(
  '"$link" opens $opened outside the app (which fails at it: $error)',
  async ({link, error, handled, opened, alert}) => {
    const handle = jest.fn(async () => ({error}));
    handleDeepLink.fill(handle);

    await openLink(link, SERVER, getIntlShape('en'));
    await delay(0);

    expect(handle).toHaveBeenCalledTimes(handled);
    expect(links.opened).toEqual(opened);
    expect(alerts.current()?.message).toBe(alert);
  },
);
