import type {ReactNode} from 'react';
import type {MessageDescriptor} from 'react-intl';

export type Suggestion = {
  key: string;
  view: ReactNode;
  /** The row has two lines. */
  isTall?: boolean;
  /** The suggested text is typed already and is only explained, so Enter belongs to the field. */
  isComplete?: boolean;
  take: () => void;
};

export type Section = {
  key: string;
  title?: MessageDescriptor;
  isLoading?: boolean;
  suggestions: Suggestion[];
  /** The test id of the list that begins with this section. */
  testID?: string;
};

/** Where a field's suggestions come from. Without a channel there are no commands. */
export type Scope = {
  teamId: string;
  channelId?: string;
  rootId?: string;
  isSearch: boolean;
  /** Only the commands that the server runs itself. */
  withoutApps?: boolean;
};

export function filled(sections: Section[]): Section[] {
  return sections.filter(({suggestions}) => suggestions.length > 0);
}
