import {control, driver} from './driver.sim';

// No app shares with a page. Its address stands in for one: "/share?text=Have%20a%20look" shares that text.
if (location.pathname === '/share' && !driver.isOpen()) {
  const text = new URLSearchParams(location.search).get('text');
  control.open(text ? [{isString: true, value: text}] : []);
}

export {driver};
