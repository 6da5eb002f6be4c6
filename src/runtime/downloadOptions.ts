/*
 * Describes how to get the app on each platform, with addresses from settings: iPhone opens a
 * store page, Android downloads a file.
 */
import { settings } from '@/core/settings'

export const APP_STORE_URL = settings.appStoreUrl

export const APP_DOWNLOAD_OPTIONS = {
  ios: {
    platform: 'ios',
    title: 'iPhone',
    subtitle: 'App Store',
    url: APP_STORE_URL,
    callToAction: 'Открыть App Store',
    link: { target: '_blank', rel: 'noopener noreferrer' },
  },
  android: {
    platform: 'android',
    title: 'Android',
    subtitle: 'APK-файл',
    url: settings.latestApkUrl,
    callToAction: 'Скачать APK',
    link: { download: '' },
  },
} as const

/**
 * Checking `platform` narrows the union, and with it the attributes in `link`.
 */
export type AppDownloadOption = (typeof APP_DOWNLOAD_OPTIONS)[keyof typeof APP_DOWNLOAD_OPTIONS]
