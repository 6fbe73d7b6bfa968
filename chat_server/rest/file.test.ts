/*
 * Tests file uploads through the HTTP routes: a picture's way from upload to post, download and
 * search, and the refusal of bodies that are too large or cut short.
 */
import type {FileUploadResponse} from '@/types/file';

import {drawLandscape} from '../pictures/drawings';
import {clientOf, start} from '../test_client';

const FORM = {'content-type': 'multipart/form-data; boundary=edge'};

/**
 * Writes the multipart body by hand: a `channel_id` part, then the file. The boundary “edge” must
 * match the one in `FORM`.
 */
function form(name: string, bytes: Buffer): Buffer {
  const head = '--edge\r\nContent-Disposition: form-data; name=';
  const fields = `${head}"channel_id"\r\n\r\nchannel\r\n${head}"files"; filename="${name}"\r\n\r\n`;
  return Buffer.concat([Buffer.from(fields), bytes, Buffer.from('\r\n--edge--\r\n')]);
}

test('an uploaded picture is measured, goes with a post, and comes back byte for byte', async () => {
  const server = await start();
  const [alice, bob] = [clientOf(server, 'alice'), clientOf(server, 'bob')];
  const picture = drawLandscape(30, 20);
  const upload = await alice<FileUploadResponse>('POST /files', form('báo cáo.PNG', picture), FORM);
  const [info] = upload.body.file_infos;
  expect(upload.status).toBe(201);
  expect(info).toMatchObject({name: 'báo cáo.PNG', extension: 'png', mime_type: 'image/png', width: 30, height: 20});

  const post = await alice('POST /posts', {channel_id: 'channel', file_ids: [info.id]});
  expect(post.body).toMatchObject({metadata: {files: [{id: info.id}]}});
  expect((await bob(`GET /files/${info.id}`)).bytes).toEqual(picture);
  // A PNG starts with one non-text byte followed by the letters PNG, so the inclusive range 1-3
  // yields just those three.
  expect(await bob(`GET /files/${info.id}`, undefined, {range: 'bytes=1-3'})).toMatchObject({
    status: 206,
    bytes: Buffer.from('PNG'),
  });
  // The plain “bao” has to find “báo”, and the lower-case “png” an upper-case extension.
  expect((await bob('POST /files/search', {terms: 'bao ext:png'})).body).toMatchObject({order: [info.id]});
});

// The limit is set to 100 bytes, so 101 is the smallest refused size. Cutting 20 bytes removes the
// 12-byte closing boundary and 8 bytes of the file.
test.each([
  {name: 'just above the limit', body: form('a.bin', Buffer.alloc(101)), status: 413},
  {name: 'far above the limit', body: form('a.bin', Buffer.alloc(3_000_000)), status: 413},
  {name: 'that breaks off', body: form('a.bin', Buffer.alloc(50)).subarray(0, -20), status: 400},
])('an upload $name is refused', async ({body, status}) => {
  const server = await start();
  server.configure({MaxFileSize: '100'});
  expect((await clientOf(server, 'alice')('POST /files', body, FORM)).status).toBe(status);
  expect(server.state.files.all()).toEqual([]);
});
