import { ReportCatalog, type ReportEntry } from './reports';

export const reportByPath = (path: string): ReportEntry | undefined =>
  ReportCatalog.find(report => report.path === path);

export const reportById = (id: string): ReportEntry | undefined =>
  ReportCatalog.find(report => report.id === id);
