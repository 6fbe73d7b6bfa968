/** A file in each of its states: as a server describes it, waiting in a draft, or on its way up. */
export type FileInfo = {
  /** Given by the server: a file with an id is uploaded. */
  id?: string;
  name: string;
  extension: string;
  size: number;
  mime_type: string;
  width?: number;
  height?: number;
  has_preview_image?: boolean;
  /** A tiny JPEG in Base64, shown blurred while the picture loads. */
  mini_preview?: string;
  post_id?: string;
  channel_id?: string;
  user_id?: string;
  create_at?: number;
  update_at?: number;
  delete_at?: number;

  /** Made on this device when the file is attached; names it in its draft and among the uploads. */
  clientId?: string;
  localPath?: string;
  uri?: string;
  loading?: boolean;
  progress?: number;
  bytesRead?: number;
  failed?: boolean;
};

export type FileUploadResponse = {file_infos: FileInfo[]; client_ids?: string[]};

export type FileSearchResults = {order?: string[]; file_infos: Record<string, FileInfo>};
