/*
 * Takes uploads and hands files out again, whole, in ranges or by public link. Routes for
 * signed-in users go through `readableFile`, which derives the right to a file from its post, its
 * uploader or its channel. The public route skips that check and relies on the key that the link
 * route puts in the URL. Saving itself is left to `saveFile`, after `upload` has checked the whole
 * request.
 */
import type {FileUploadResponse} from '@/types/file';

import {ApiError, forbidden, invalid, notFound} from '../http/errors';
import {readForm} from '../http/multipart';
import {created, download, type Reply} from '../http/reply';
import {type Context, openRoute, route} from '../http/router';
import {readableChannel, readablePost, writableChannel} from '../state/access';
import {saveFile} from '../state/file';
import type {StoredFile} from '../state/state';

export const fileRoutes = [
  route('POST /files', (context) => created(upload(context))),
  route('GET /files/:fileId/info', (context) => readableFile(context, context.params.fileId).info),
  route('GET /files/:fileId', (context) => {
    const {info, bytes} = readableFile(context, context.params.fileId);
    return download(bytes, info.mime_type, context.request.headers.range);
  }),
  route('GET /files/:fileId/preview', picture),
  route('GET /files/:fileId/thumbnail', picture),

  route('GET /files/:fileId/link', (context) => {
    const {config} = context.state;
    // Access is checked before the setting, so someone who may not read the file gets that error
    // even when links are disabled.
    const {id, publicKey} = readableFile(context, context.params.fileId);
    if (config.EnablePublicLink !== 'true') {
      throw new ApiError(403, 'api.file.get_public_link.disabled.app_error', 'Public links have been disabled.');
    }
    return {link: `${config.SiteURL}/api/v4/files/${id}/public?h=${publicKey}`};
  }),
  openRoute('GET /files/:fileId/public', ({state, params, query, request}) => {
    // There is no user to check here: whoever has the file's key in `h` gets the file.
    const {info, bytes, publicKey} = state.files.require(params.fileId);
    if (query.text('h') !== publicKey) {
      throw forbidden();
    }
    return download(bytes, info.mime_type, request.headers.range);
  }),
];

export function readableFile(context: Context, fileId: string): StoredFile {
  const file = context.state.files.require(fileId);
  const {post_id, user_id, channel_id = ''} = file.info;
  // Once a file belongs to a post, the post alone decides, even for the uploader. Before that the
  // uploader may read it freely, and others need access to the channel it was uploaded to.
  if (post_id) {
    readablePost(context, post_id);
  } else if (user_id !== context.me.id) {
    readableChannel(context, channel_id);
  }
  return file;
}

function upload(context: Context): FileUploadResponse {
  const {state, me, request, query} = context;
  if (state.config.EnableFileAttachments !== 'true') {
    throw new ApiError(
      403,
      'api.file.attachments.disabled.app_error',
      'File attachments have been disabled on this server.',
    );
  }
  const parts = readForm(request);
  const valuesOf = (name: string) => parts.filter((part) => part.name === name).map((part) => part.bytes.toString());
  // The form's first `channel_id` wins; the query is a fallback for requests that name the channel
  // in the URL.
  const channel = writableChannel(context, valuesOf('channel_id')[0] ?? query.text('channel_id'), 'upload_file');
  // A part counts as a file only if it has a non-empty file name, which leaves out plain fields
  // such as `channel_id`.
  const files = parts.flatMap(({fileName, bytes}) => (fileName ? [{name: fileName, bytes}] : []));
  if (files.length === 0) {
    throw invalid('files');
  }
  // Sizes are checked before anything is saved, so one file above the limit refuses the whole
  // upload. A file of exactly `MaxFileSize` bytes passes.
  if (files.some(({bytes}) => bytes.length > Number(state.config.MaxFileSize))) {
    throw new ApiError(
      413,
      'api.file.upload_file.too_large_detailed.app_error',
      'Unable to upload the file: it is too large.',
    );
  }
  return {
    file_infos: files.map(({name, bytes}) => saveFile(state, bytes, {name, user_id: me.id, channel_id: channel.id})),
    client_ids: valuesOf('client_ids'),
  };
}

/** Pictures are not scaled down here: each is its own preview and thumbnail. */
function picture(context: Context<'fileId'>): Reply {
  const {info, bytes} = readableFile(context, context.params.fileId);
  // A missing or zero width marks a file that was not measured as a picture, so there is nothing
  // to preview.
  if (!info.width) {
    throw notFound('preview');
  }
  return download(bytes, info.mime_type);
}
