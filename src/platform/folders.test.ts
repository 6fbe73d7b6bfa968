import {readdirSync} from 'node:fs';
import {extname, join} from 'node:path';

const capabilities = readdirSync(__dirname, {withFileTypes: true})
  .filter((entry) => entry.isDirectory() && entry.name !== 'events')
  .map((entry) => entry.name);

// If a driver is missing or has another ending, the bundler silently gives the browser the phone's driver.
test.each(capabilities)('%s has three drivers with one ending', (capability) => {
  const drivers = readdirSync(join(__dirname, capability)).filter((file) => /^driver\.(?!.*test\.)/.test(file));
  const ending = extname(drivers[0] ?? '');
  expect(drivers.sort()).toEqual([`driver.sim${ending}`, `driver${ending}`, `driver.web${ending}`]);
});
