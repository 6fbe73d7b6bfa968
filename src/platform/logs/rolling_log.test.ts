import {files} from '@/platform/files';

import {createRollingLog} from './rolling_log';

test('early lines wait for the files, and a full log loses its oldest lines only', async () => {
  jest.spyOn(console, 'info').mockImplementation(() => {});
  const log = createRollingLog();
  const wordsInFiles = async () => {
    const texts = await Promise.all((await log.paths()).map((path) => files.readText(path)));
    return texts.map((text) => text.match(/[a-z]+/g));
  };

  log.write('info', 'one');
  expect(await wordsInFiles()).toEqual([]);
  // Room for two lines a file.
  log.configure({maximumFileSize: 80, maximumNumberOfFiles: 2});
  expect(await wordsInFiles()).toEqual([['one']]);
  for (const word of ['two', 'three', 'four', 'five']) {
    log.write('info', word);
    await log.paths();
  }
  expect(await wordsInFiles()).toEqual([['five'], ['three', 'four']]);
});
