// These tests keep a wrong answer from replacing stored data: the login page of a hotel's network, for example, answers
// every request with success. Single records are checked where they are stored.

import {isArrayOf, isRecord, isString} from '@/utils/type_tests';

/** Whether the data is anything but an HTML page. This is enough for most answers, which may also have no data. */
export const isNoPage = (data: unknown) => !isString(data) || !/^\s*</.test(data);

export const isList = (data: unknown) => isArrayOf(data, isRecord);

export const hasId = (data: unknown) => isRecord(data) && isString(data.id);

export const isConfig = (data: unknown) => isRecord(data) && isString(data.Version);

export const isSidebar = (data: unknown) => isRecord(data) && isList(data.categories);

export const isPostList = (data: unknown) => data === null || (isRecord(data) && ('order' in data || 'posts' in data));
