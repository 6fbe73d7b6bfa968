import {testRequests} from '@test/requests';

import {files} from '@/platform/files';

const practice = testRequests([
  [(c) => c.getFilePublicLink('f1'), 'GET /api/v4/files/f1/link'],
  [(c) => c.searchFiles('t1', 'plan', true), 'POST /api/v4/teams/t1/files/search', {terms: 'plan', is_or_search: true}],
  [(c) => c.searchFiles('', 'plan', false), 'POST /api/v4/files/search', {terms: 'plan', is_or_search: false}],
]);

test.each([
  [false, '/api/v4/files'],
  [true, '/api/v4/files?bookmark=true'],
])('an upload (for a bookmark: %p) arrives whole at %s', async (isBookmark, url) => {
  const localPath = `${files.cacheDir}/báo cáo #1.txt`;
  await files.writeText(localPath, 'Five!');
  const onProgress = jest.fn();

  const answer = await new Promise((resolve, reject) => {
    practice.client.uploadAttachment({localPath}, 'channel', onProgress, resolve, reject, 2, isBookmark);
  });

  expect(practice.server.received).toMatchObject([{url}]);
  expect(answer).toMatchObject({
    code: 201,
    data: {file_infos: [{name: 'báo cáo #1.txt', size: 5, channel_id: 'channel'}]},
  });
  expect(onProgress.mock.lastCall[0]).toBe(1);
});

test('an upload can be cancelled, and one without a local file never starts', async () => {
  const localPath = `${files.cacheDir}/slow.txt`;
  await files.writeText(localPath, 'Five!');
  practice.server.stall();
  const upload = (file: {localPath?: string}) =>
    new Promise((resolve, reject) => {
      const cancel = practice.client.uploadAttachment(file, 'channel', jest.fn(), resolve, reject);
      cancel();
    });

  await expect(upload({localPath})).rejects.toThrow('cancelled');
  await expect(upload({})).rejects.toThrow('file does not have local path defined');
});
