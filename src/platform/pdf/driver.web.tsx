/*
 * Connects the PDF reader in the browser to the props of `SecurePdfView`. The source opens the
 * document, which then goes to `BrowserPages`. An encrypted one first hands over a function that
 * takes the password. That function is kept until the `password` prop changes, and a wrong
 * password brings a new demand.
 */
import {useEffect, useEffectEvent, useRef, useState} from 'react';
import {View} from 'react-native';

import {getFullErrorMessage} from '@/utils/errors';

import type {PdfDriver, PdfFault, SecurePdfViewProps} from '.';
import {reportPasswordDemand} from './attempts';
import {type OpenedPdf, openPdf} from './browser_document';
import {BrowserPages} from './browser_pages';
import {faultOf} from './source';

export const driver: PdfDriver = {SecurePdfView};

function SecurePdfView({source, password, allowLinks, style, ...events}: SecurePdfViewProps) {
  const [opened, setOpened] = useState<OpenedPdf>();
  const answer = useRef<(password: string) => void>(undefined);
  const tried = useRef(0);

  const handleOpen = useEffectEvent((pdf: OpenedPdf) => {
    setOpened(pdf);
    events.onLoad();
  });
  const handleDemand = useEffectEvent((answerDemand: (password: string) => void) => {
    answer.current = answerDemand;
    reportPasswordDemand(tried.current, events);
  });
  // What is wrong with the file itself goes before the fault that the reader reports.
  const handleError = useEffectEvent((fault: PdfFault, error: unknown) =>
    events.onLoadError({fault: faultOf(source) ?? fault, message: getFullErrorMessage(error)}),
  );
  useEffect(() => {
    const close = openPdf(source, {
      onOpen: (pdf) => handleOpen(pdf),
      onPasswordDemand: (answerDemand) => handleDemand(answerDemand),
      onError: (fault, error) => handleError(fault, error),
    });
    // Another source starts with a fresh count and no pages of the old document.
    return () => {
      close();
      tried.current = 0;
      setOpened(undefined);
    };
  }, [source]);

  useEffect(() => {
    if (password !== undefined && answer.current) {
      // Counted before the answer, because the next demand reads the count: after one wrong
      // password it reports 4 attempts left.
      tried.current += 1;
      answer.current(password);
      // Each demand takes one answer. A password without an open demand is not counted.
      answer.current = undefined;
    }
  }, [password]);

  return (
    <View style={style}>
      {opened && (
        <BrowserPages
          {...opened}
          onTap={events.onTap}
          onLink={(url) => (allowLinks ? events.onLinkPressed({url}) : events.onLinkPressedDisabled())}
        />
      )}
    </View>
  );
}
