/** The operator of this installation, as named in the legal documents. */
export const operator = {
  name: import.meta.env.VITE_OPERATOR_NAME ?? 'ООО «Палвано»',
  taxNumber: import.meta.env.VITE_OPERATOR_TAX_NUMBER ?? '0000000000',
  registrationNumber: import.meta.env.VITE_OPERATOR_REGISTRATION_NUMBER ?? '0000000000000',
  postalAddress: import.meta.env.VITE_OPERATOR_POSTAL_ADDRESS ?? 'Россия, г. Москва',
  hostingCompany: import.meta.env.VITE_HOSTING_COMPANY ?? 'ООО «Хостинг»',
  mailCompany: import.meta.env.VITE_MAIL_COMPANY ?? 'ООО «Почтовый сервис»',
  /** The provider to which the import of programs sends tables. */
  aiServices: import.meta.env.VITE_AI_SERVICES ?? 'Example AI',
  aiCompanies: import.meta.env.VITE_AI_COMPANIES ?? 'Example AI Inc.',
  aiCountries: import.meta.env.VITE_AI_COUNTRIES ?? 'США и другие страны',
  firstEditionDate: import.meta.env.VITE_LEGAL_FIRST_EDITION_DATE ?? '1 сентября 2026 г.',
  editionDate: import.meta.env.VITE_LEGAL_EDITION_DATE ?? '1 декабря 2026 г.',
} as const

/** The native shells' upload component and the package from which it is derived. */
export const uploader = {
  originalPackage: import.meta.env.VITE_UPLOADER_ORIGINAL_PACKAGE ?? '@example/uploader',
  originalVersion: import.meta.env.VITE_UPLOADER_ORIGINAL_VERSION ?? '8.3.12',
  originalMaker: import.meta.env.VITE_UPLOADER_ORIGINAL_MAKER ?? '@example',
  originalDigest: import.meta.env.VITE_UPLOADER_ORIGINAL_DIGEST ?? 'sha256-0000000000000000',
  originalUrl: import.meta.env.VITE_UPLOADER_ORIGINAL_URL ?? 'https://code.example/uploader',
  /** The repository with the component's source code for each release. */
  snapshotsUrl:
    import.meta.env.VITE_UPLOADER_SNAPSHOTS_URL ?? 'https://code.palvano.example/palvano-uploader',
  licenseUrl: import.meta.env.VITE_UPLOADER_LICENSE_URL ?? 'https://www.mozilla.org/MPL/2.0/',
} as const
