import type {ComponentType} from 'react';

import {driver} from './driver';
import {createZipFile} from './zip';

export type SharedText = {title?: string; message?: string; url?: string};

export type Mail = {to?: string; subject: string; body: string; files: string[]};

export type LocalDocument = {path: string; mimeType: string; title: string};

/** Gives texts and files to the user or to other apps. Everything rejects on failure, but not when the user cancels. */
interface Documents {
  shareText(content: SharedText): Promise<void>;

  /** Settles when the sheet has closed. */
  shareFile(path: string): Promise<void>;

  /** False on an iPhone, where a page can show only the first page of a PDF by the browser's own means. */
  opensPdfs: boolean;

  /** Rejects when no app takes it. */
  openDocument(document: LocalDocument): Promise<void>;
  saveFile(path: string): Promise<void>;

  /** Adds the file to the album of that name. An empty name means no album. */
  saveToPhotos(path: string, album: string): Promise<void>;

  /** Through the mail app. */
  email(mail: Mail): Promise<void>;

  /** Through any app. */
  shareMail(mail: Mail): Promise<void>;

  /** The archive's path, or '' on failure. */
  createZipFile(paths: string[]): Promise<string>;
}

export type DocumentsDriver = Omit<Documents, 'createZipFile'> & {Host: ComponentType};

const {Host, ...handOvers} = driver;

export const documents: Documents = {...handOvers, createZipFile};

export const DocumentsHost = Host;
