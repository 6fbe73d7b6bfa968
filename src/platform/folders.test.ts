import {readdirSync, readFileSync} from 'node:fs';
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

// Servers and users would take what the simulated phone makes up for the truth.
test.each(capabilities)('in a browser, %s takes nothing from the simulated phone', (capability) => {
  const [driver] = readdirSync(join(__dirname, capability)).filter((file) => file.startsWith('driver.web.'));
  expect(readFileSync(join(__dirname, capability, driver), 'utf8')).not.toMatch(/from '.*\.sim'/);
});
