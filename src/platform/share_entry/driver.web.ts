import {control, driver} from './driver.sim';

// No app shares with a page. Its address stands in for one: "/share?text=Have%20a%20look" shares that text.
if (location.pathname === '/share') {
  const text = new URLSearchParams(location.search).get('text');
  if (text || !driver.isOpen()) {
    control.open(text ? [{isString: true, value: text}] : []);
  }
}

export {driver};
