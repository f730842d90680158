import type { IdCardOcrResult } from '@/identity/id-card/id-card-ocr'

/** Whom the photos of ID cards show. */
export const sampleHolders = [
  {
    name: '周玉珍',
    gender: '女',
    nationality: '汉',
    birthDate: '1952-02-08',
    address: '四川省成都市青羊区泡桐树街24号1栋302',
    idNumber: '510105195202082762',
    authority: '成都市公安局青羊区分局',
    validPeriod: '2012.05.16~长期',
  },
  {
    name: '赵德明',
    gender: '男',
    nationality: '汉',
    birthDate: '1950-09-21',
    address: '四川省成都市武侯区玉林北街7号5栋101',
    idNumber: '510107195009214818',
    authority: '成都市公安局武侯区分局',
    validPeriod: '2011.03.02~长期',
  },
  {
    name: '黄淑华',
    gender: '女',
    nationality: '土家',
    birthDate: '1946-11-05',
    address: '重庆市渝中区民权路28号12-6',
    idNumber: '500103194611053648',
    authority: '重庆市公安局渝中区分局',
    validPeriod: '2009.08.20~长期',
  },
  {
    name: '吴长贵',
    gender: '男',
    nationality: '汉',
    birthDate: '1944-06-17',
    address: '四川省成都市成华区府青路二段12号3单元402',
    idNumber: '510108194406172537',
    authority: '成都市公安局成华区分局',
    validPeriod: '2008.01.11~长期',
  },
] satisfies IdCardOcrResult[]
