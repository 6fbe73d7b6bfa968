import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {FlatList, StyleSheet, View} from 'react-native';

import type {FoundFile} from '@/actions/remote/search';
import {ResultsCount} from '@/components/search/results_count';
import {EmptyView} from '@/components/states/empty_view';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {TabTypes} from '@/constants/search';
import {useServerUrl} from '@/database/server_context';
import type {FileInfo} from '@/types/file';

import {DownloadWithAction} from '../files/download_with_action';
import {useFileRules} from '../files/use_file_rules';
import {useImageAttachments} from '../files/use_image_attachments';
import {fileToGalleryItem} from '../gallery/items';
import {openGalleryAtIndex} from '../gallery/open';
import {SearchFilesIllustration} from '../illustrations/search';
import {FileResult} from './file_result';

const GALLERY = 'search-files-location';

const noFiles = defineMessages({
  title: {id: 'channel_files.empty.title', defaultMessage: 'No files yet'},
  text: {id: 'channel_files.empty.paragraph', defaultMessage: 'Files posted in this channel will show here.'},
});

const noFilesOfType = defineMessages({
  title: {id: 'channel_files.noFiles.title', defaultMessage: 'No files Found'},
  text: {
    id: 'channel_files.noFiles.paragraph',
    defaultMessage: "This channel doesn't contain any files with the applied filters",
  },
});

type Props = {
  fileInfos: readonly FoundFile[];
  searchValue: string;
  /** All files are of one channel, so no card names it. */
  isChannelFiles?: boolean;
  isFilterEnabled?: boolean;
};

/** Files as cards, the newest first, each with a menu. */
export function FileResults({fileInfos, searchValue, isChannelFiles = false, isFilterEnabled = false}: Props) {
  const serverUrl = useServerUrl();
  const rules = useFileRules();
  const [saving, setSaving] = useState<{file: FileInfo; key: number}>();
  const {images, nonImages} = useImageAttachments(fileInfos);
  const files = [...images, ...nonImages].sort((a, b) => (b.create_at ?? 0) - (a.create_at ?? 0));
  const openGallery = (index: number) => {
    const items = files.map((file) => fileToGalleryItem(file, file.user_id, file.postProps));
    openGalleryAtIndex(serverUrl, GALLERY, index, items);
  };
  if (!rules) {
    return null;
  }

  return (
    <>
      <FlatList
        data={files}
        keyExtractor={({id, name}) => `${id}-${name}`}
        renderItem={({item, index}) => (
          <FileResult
            file={item}
            index={index}
            galleryIdentifier={GALLERY}
            rules={rules}
            showsChannel={!isChannelFiles}
            onPress={openGallery}
            onDownload={() => setSaving({file: item, key: Date.now()})}
          />
        )}
        ItemSeparatorComponent={Separator}
        ListHeaderComponent={isChannelFiles && !searchValue ? null : <ResultsCount count={files.length} />}
        ListEmptyComponent={
          isChannelFiles && !searchValue ? (
            <NoResults isFilterEnabled={isFilterEnabled} />
          ) : (
            <NoResultsWithTerm term={searchValue} type={TabTypes.FILES} />
          )
        }
        removeClippedSubviews={false}
        contentContainerStyle={styles.content}
        testID='search_results.file_list'
      />
      {saving && (
        <DownloadWithAction
          key={saving.key}
          action='downloading'
          item={fileToGalleryItem(saving.file)}
          enableSecureFilePreview={rules.enableSecureFilePreview}
          onDone={() => setSaving(undefined)}
        />
      )}
    </>
  );
}

function Separator() {
  return <View style={styles.separator} />;
}

function NoResults({isFilterEnabled}: {isFilterEnabled: boolean}) {
  const {formatMessage} = useIntl();
  const {title, text} = isFilterEnabled ? noFilesOfType : noFiles;
  return <EmptyView drawing={<SearchFilesIllustration />} title={formatMessage(title)} text={formatMessage(text)} />;
}

const styles = StyleSheet.create({content: {flexGrow: 1, paddingBottom: 20}, separator: {height: 10}});
